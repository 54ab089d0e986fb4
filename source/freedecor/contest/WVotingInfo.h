#pragma once

#include <string>

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Text;

struct WVotingInfoData {
  std::string message;
  std::string actionButtonName;  // empty for none
  Callback<> onActionButtonClick;
};

// Tells that a design contest has begun, or has come to its next phase.
class WVotingInfo final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> message;
  Ref<SceneObject> actionButton;

 private:
  Callback<> action;
};
