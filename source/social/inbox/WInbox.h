#pragma once

#include <set>
#include <string>

#include "engine/Tween.h"
#include "shell/windows/WindowBase.h"
#include "social/inbox/MailManager.h"

class RecycledList;

// The player's mails: letters and presents, which open in their place, and hearts that were sent or are asked for.
class WInbox final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  // --- For the rows
  void OnItemClicked(int index);
  void AcceptGift(int index);

  Ref<RecycledList> list;
  Ref<Text> empty;
  Ref<SceneObject> spinner;
  Ref<SceneObject> heart;  // flies to the lives at home

 private:
  void ShowList();
  Routine<> AwaitMails();
  void Toggle(int index);
  void TakeHearts(const MailManager::Group& hearts, Vector2 from);
  void AnswerRequests(const MailManager::Group& requests);
  void TweenHeart(Vector2 from);

  std::set<std::string> open;  // mails
  Tween growing;
};
