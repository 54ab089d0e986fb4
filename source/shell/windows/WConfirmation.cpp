#include "shell/windows/WConfirmation.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "shell/windows/WindowController.h"

template struct Registered<WConfirmation>;

void WConfirmation::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("txtTitle", txtTitle)("txtDesc", txtDesc)("txtConfirm", txtConfirm)("txtDecline", txtDecline);
}

void WConfirmation::InitWithData(const std::any& data) {
  const auto& question = std::any_cast<const WConfirmationData&>(data);
  SetTitle(question.title);
  SetDescription(question.description);
  confirmAction = question.confirmAction;
  declineAction = question.declineAction;
  isWayBack = question.isWayBack;
  if (!question.confirmText.empty()) SetText(*txtConfirm, question.confirmText);
  if (!question.declineText.empty()) SetText(*txtDecline, question.declineText);
}

void WConfirmation::SetTitle(std::string_view title) { ShowTitle(*txtTitle, title); }
void WConfirmation::SetDescription(std::string_view description) { SetText(*txtDesc, description); }

void WConfirmation::OnButtonClick(std::string_view name) {
  if (name == "yes") Controller()->CloseWindow(true, true, confirmAction);
  if (name == "no") Controller()->CloseWindow(true, true, declineAction);
  if (name == "back") isWayBack ? OnButtonClick("yes") : CloseWindow();
}
