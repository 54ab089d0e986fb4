#pragma once

#include <string>

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Button;
class Text;

// What an information window says and does. An empty positive text reads "OK", an empty negative one
// hides its button; a button without an action only closes the window.
struct WInfoData {
  std::string title;
  std::string message;
  std::string posButtonText;
  std::string negButtonText;
  Callback<> posAction;
  Callback<> negAction;
  bool closeableByPressingBack = true;
  bool hasCloseButton = false;
  bool hasName = false;  // that somebody typed: tags in the message are none
};

// Tells the player something, with up to two buttons: the window that is opened most.
class WInfo final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override { closedAction(); }

  void SetTitle(std::string_view title);
  void SetMessage(std::string_view message);
  void SetPositiveButton(std::string_view text, Callback<> action);
  void SetNegativeButton(std::string_view text, Callback<> action);

  Ref<Text> txtTitle;
  Ref<Text> txtMessage;
  Ref<Button> positiveButton;
  Ref<Button> negativeButton;
  Ref<Button> closeButton;
  Callback<> closedAction;

 private:
  static void SetLabel(Button& button, std::string_view text);

  Callback<> positiveAction;
  Callback<> negativeAction;
};
