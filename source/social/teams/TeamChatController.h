#pragma once

#include "engine/Component.h"

class Button;
class RecycledList;
class Text;
class TextInput;

// The page of the team's chat. What is typed goes out with the return key or the button, not by a tap elsewhere.
class TeamChatController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnEnable() override { UpdateView(); }
  void OnFrame() override;
  void UpdateView();

  Ref<RecycledList> list;
  Ref<Text> online;
  Ref<Text> quiet;  // until somebody says something
  Ref<SceneObject> spinner;
  Ref<Text> measure;  // lays out a line to know how high its row has to be
  Ref<TextInput> input;
  Ref<Button> sendButton, askButton;

 private:
  void ShowQuiet();
  void ShowOnline();
  void ShowAskButton();
  void Send();
  void Ask();

  bool hasChanged = false;  // a team's lines come at once: they are laid out once
  int shown = 0;            // lines
};
