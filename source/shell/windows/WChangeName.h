#pragma once

#include <string>

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Text;
class TextInput;

// What comes after a name was given.
struct WChangeNameData {
  Callback<> completeAction;
  bool startOnClose = false;  // the title goes on with the game, which had to wait for the name
};

// Asks the player for a name: the first question of the game.
class WChangeName final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> message;
  Ref<TextInput> nameInput;

 private:
  void Refuse();
  void TakeName(const std::string& name);
  void GoOn();

  WChangeNameData data;
};
