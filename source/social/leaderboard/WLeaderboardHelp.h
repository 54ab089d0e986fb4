#pragma once

#include <optional>
#include <vector>

#include "shell/windows/WindowBase.h"
#include "social/tournaments/TournamentRecords.h"

// What there is to win this month: a card for each prize. Closed, it leads back to the list.
class WLeaderboardHelp final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnWindowOpen() override;
  void OnWindowClosed() override;

  // Turns a card up, star first.
  void AnimateReward(int index);

  std::vector<Ref<SceneObject>> cards;

 private:
  std::optional<LeaderboardSetting> setting;
};
