#pragma once

#include <memory>

#include "engine/Component.h"
#include "social/teams/TeamRecords.h"

class Image;
class PlayerView;
class Slider;
class Text;
class UserData;

// A line of the team's chat: what somebody said, a notice, a wish for hearts, or, for the leader, to come in.
class TeamChatItem final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(const TeamChat& shown);

  Ref<SceneObject> speech, notice, wish, request;  // one of them is seen
  Ref<Image> bubble;                               // green around what the player said
  Ref<PlayerView> player;
  Ref<Text> message, age, noticeText, level;
  Ref<Slider> given;
  Ref<SceneObject> giveButton;

 private:
  void TakeSide(bool isOwn);
  void Follow(std::shared_ptr<UserData> shown);
  void ShowLevel(const UserData& read);
  void Give();
  void Accept() { Answer(true); }
  void Reject() { Answer(false); }
  void Answer(bool isAccepted);

  TeamChat line;
  bool isAtRight = false;
  std::shared_ptr<UserData> writer;
};
