#pragma once

#include <string>
#include <vector>

#include "backend/cloud/Failure.h"
#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Button;
class Text;

struct WLeaderboardClaimData {
  std::string leaderboardId;
  int rank = 0;
  std::vector<std::string> prizes;
  Callback<> onPaid = {};  // once the window has closed
};

// The prize for a good place last month. Who was among the first three sees first what title that is.
class WLeaderboardClaim final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override;

  Ref<Text> title, description;
  Ref<SceneObject> medal;    // the title, with a light behind it and somebody who cheers
  Ref<SceneObject> rewards;  // after it, with somebody who is glad
  Ref<SceneObject> reward;   // the card that is copied for each
  Ref<SceneObject> okButton;
  Ref<Button> claimButton;

 private:
  void ShowMedal();
  void ShowRewards();
  void Claim();
  void OnPaid(Failure failure);

  WLeaderboardClaimData data;
  bool isPaid = false;
};
