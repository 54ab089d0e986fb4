#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Tween.h"
#include "shell/windows/WindowBase.h"
#include "social/tournaments/TournamentRecords.h"

class ClipPlayer;
class LeaderboardListItem;
class ScrollView;
class Text;

enum class LeaderboardStatus { Ongoing, IsStarting, Ended };

struct WLeaderboardData {
  std::optional<LeaderboardSetting> setting;  // of the month; none: no month is known yet
  bool needToClaimReward = false;             // it's over, and a prize may wait
};

// The month's best players: three on a podium, a hundred in a list, and always one's own place.
class WLeaderboard final : public WindowBase {
 public:
  static constexpr int TOP_PLAYERS_COUNT = 100;
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;

  Ref<SceneObject> timePanel;
  Ref<Text> timeText;
  Ref<ClipPlayer> podium;
  Ref<SceneObject> place1, place2, place3;  // on it
  Ref<SceneObject> list;                    // all that belongs to the list
  Ref<SceneObject> listRow;                 // that is copied for each player
  Ref<ScrollView> standings;
  Ref<SceneObject> empty;  // in place of players, as long as nobody has points
  Ref<LeaderboardListItem> ownPlace;
  Ref<SceneObject> prizes;
  std::vector<Ref<SceneObject>> prizeRows;  // in each a "Reward" is copied
  Ref<SceneObject> rankingButton, prizesButton, helpButton;
  Ref<Text> notReady;  // why there is no list
  Ref<SceneObject> spinner;
  Ref<SceneObject> confetti;  // for players who won a prize

 private:
  void Init(std::optional<LeaderboardSetting> newSetting, bool needToClaimReward);
  LeaderboardStatus StatusNow() const;
  void ShowTime();
  void UpdateTimer();
  void ShowNotReady();
  Routine<> AwaitMonth();

  void ShowSpinner();
  void Fetch(bool needToClaimReward);
  void Fail();
  void ShowStandings(const LeaderboardData& thisMonth);
  void ShowPodium(SceneObject& place, const UserLeaderboardData* player);
  void ShowPrizes();
  void ClaimPrize(int rank);

  void ShowPage(bool showsPrizes);
  void TurnPage(int direction);
  void OpenHelp();

  std::optional<LeaderboardSetting> setting;
  LeaderboardStatus status = LeaderboardStatus::IsStarting;
  int ownRank = -1;
  Tween timer, timeOut;
};
