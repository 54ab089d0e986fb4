/*
 * Fills an information window from a WInfoData and runs the action that belongs to the pressed
 * button. InitWithData goes through the same setters that a caller can use later to change a text
 * or a button. Each button setter stores the action beside the label, and OnButtonClick picks one
 * of the two by the button's name.
 */
#include "shell/windows/WInfo.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "shell/windows/WindowController.h"

template struct Registered<WInfo>;

void WInfo::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("txtTitle", txtTitle)("txtMessage", txtMessage)("positiveButton", positiveButton);
  f("negativeButton", negativeButton)("closeButton", closeButton);
}

void WInfo::InitWithData(const std::any& data) {
  const auto& info = std::any_cast<const WInfoData&>(data);
  SetTitle(info.title);
  txtMessage->raw = info.hasName;
  SetMessage(info.message);
  closeButton->object->SetActive(info.hasCloseButton);
  Controller()->closableByPressingBack = info.closeableByPressingBack;
  SetPositiveButton(info.posButtonText.empty() ? outside->translate("ok", "OK") : info.posButtonText, info.posAction);
  SetNegativeButton(info.negButtonText, info.negAction);
}

void WInfo::SetTitle(std::string_view title) { ShowTitle(*txtTitle, title); }
void WInfo::SetMessage(std::string_view message) { SetText(*txtMessage, message); }

void WInfo::SetLabel(Button& button, std::string_view text) {
  // The text alone decides whether the button shows; an action stored with an empty text has no
  // button to start it.
  button.object->SetActive(!text.empty());
  if (Text* label = button.object->GetBelow<Text>(true)) SetText(*label, text);
}

void WInfo::SetPositiveButton(std::string_view text, Callback<> action) {
  SetLabel(*positiveButton, text);
  positiveAction = std::move(action);
}

void WInfo::SetNegativeButton(std::string_view text, Callback<> action) {
  SetLabel(*negativeButton, text);
  negativeAction = std::move(action);
}

// The answer is given once, also when it takes a while to close.
void WInfo::OnButtonClick(std::string_view name) {
  if (name != "pos" && name != "neg") return;
  // Copied before both members are emptied, so a second press finds no action. It runs before
  // CloseWindow, while this window is still open.
  const Callback<> action = name == "pos" ? positiveAction : negativeAction;
  positiveAction = negativeAction = {};
  action();
  CloseWindow();
}
