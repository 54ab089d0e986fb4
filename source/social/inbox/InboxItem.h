#pragma once

#include <vector>

#include "engine/Component.h"
#include "foundation/Mail.h"

class Image;
class SocialProfilePicture;
class Text;

// One row of the inbox: a letter or a present, which can be opened, or all hearts of one kind.
class InboxItem final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(const std::vector<Mail>& group, int newIndex);
  // The message, and what a present brings. Only an open row has room for it.
  void ShowBody(bool isOpen);
  static float HeightOf(const Mail& mail, bool isOpen);

  Ref<SceneObject> faces;  // of the senders, as many as there is room for
  Ref<Text> sender, title;
  Ref<SceneObject> readButton, receiveButton, sendButton;
  Ref<Image> readIcon;
  Ref<SceneObject> arrow, body, prize, acceptButton;
  Ref<Text> message;

 private:
  void ShowFaces(const std::vector<Mail>& group);
  void ShowTexts(const std::vector<Mail>& group);
  void Act();
  void Open();
  void Accept();

  int index = 0;
};
