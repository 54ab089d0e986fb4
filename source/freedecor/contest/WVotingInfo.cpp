/*
 * Shows a message with at most one action button, and on a click closes itself before it runs the
 * action that the caller gave.
 */
#include "freedecor/contest/WVotingInfo.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "services/WrapperClass.h"

template struct Registered<WVotingInfo>;

void WVotingInfo::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("message", message)("actionButton", actionButton);
}

void WVotingInfo::InitWithData(const std::any& data) {
  const auto& info = std::any_cast<const WVotingInfoData&>(data);
  SetText(*message, info.message);
  // Copied, as the click comes long after the caller's data was handed over.
  action = info.onActionButtonClick;
  actionButton->SetActive(!info.actionButtonName.empty());
  actionButton->GetBelow<Text>(true)->SetText(info.actionButtonName);
  WrapperClass::LogEvent("Show Voting Info");
}

void WVotingInfo::OnButtonClick(std::string_view) {
  CloseWindow();
  action();
}
