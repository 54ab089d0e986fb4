#pragma once

#include <string>
#include <vector>

#include "engine/Callback.h"
#include "foundation/RegularData.h"
#include "shell/windows/WindowBase.h"

class Button;
class Text;

struct WClaimRewardData {
  std::string title;
  std::vector<RegularData> rewardList;
  std::string actionType;  // for reports
};

// Shows rewards and gives them. They are the player's as soon as the window opens, however it closes.
class WClaimReward final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override { closedAction(); }

  Ref<Text> titleText;
  Ref<SceneObject> rewardTemp;  // the card that is copied for each reward
  Ref<Button> closeButton;
  Callback<> closedAction;
  Callback<> claimAction;

 private:
  std::vector<RegularData> rewardList;
};
