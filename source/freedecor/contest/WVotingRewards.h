#pragma once

#include <string>
#include <vector>

#include "shell/windows/WindowBase.h"

class Text;

enum class VotingStage { VOTING_REWARD, SUBMIT_REWARD, MAIN_PRIZE };

struct WVotingRewardsData {
  VotingStage votingStage = VotingStage::VOTING_REWARD;
  std::vector<std::string> rewardList;  // "5 gem", "15-5 free_decor"
};

// Shows what a contest brought. It was given before the window opens, however it closes; only the counters wait.
class WVotingRewards final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnWindowOpen() override;
  void OnButtonClick(std::string_view) override { CloseWindow(); }
  void OnWindowClosed() override;

  // Gives the rewards, to be called in the save that counts them. Unless no window follows, the counters wait for it.
  static void Pay(const std::vector<std::string>& rewards, const std::string& actionType, bool isShown = true);

  Ref<Text> title;
  Ref<SceneObject> rewardCard;

 private:
  Routine<> FlipCards();
};
