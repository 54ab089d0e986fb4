// The home's side of the month's list: the button that leads there, and last month's prize.

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/Settings.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"
#include "social/leaderboard/Leaderboards.h"
#include "social/leaderboard/WLeaderboard.h"
#include "social/tournaments/TournamentManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButton.h"

namespace {

// Names the button and also finds it again in the scene when the tooltip needs its place, so both
// have to use the same text.
constexpr const char* button = "Ranking";

void Open(WLeaderboardData month) { Windows().ShowWindow("Decor/WLeaderboard", std::move(month)); }

void ShowRanking() {
  const LeaderboardSetting* month = Tournaments().GetCurrentLeaderboardSetting();
  if (!month) {
    Log::Warning("NO LEADERBOARD");
    // Without a month the window still opens and waits for one by itself.
    return Open({});
  }
  if (Utilities::IsCurrentVersionEnough(month->androidVersion)) return Open({*month});
  const Vector2 place = DecorSceneController::Find()->object->FindBelow(button)->Position() + Vector2{0, 0.8f};
  Tooltips().ShowTooltip(
      "",
      outside->translate("newest_version_leaderboard",
                         "Please update your game to the latest version to join or watch the Leaderboard"),
      place, TooltipArrow::BOTTOM, 500, 0.5f, 4, TooltipTheme::Black);
}

// Has a tap handler instead of a window name, because ShowRanking first has to decide between the
// window and the tooltip.
const HomeButton ranking({.name = button,
                          .place = HomeButton::Below,
                          .order = 40,
                          .icon = "leader_icon",
                          .isWanted = [] { return Settings::Get().targetPlatform != TargetPlatform::Amazon; },
                          .tap = &ShowRanking,
                          .label = [] { return outside->translate("ranking", "Ranking"); },
                          .opensAt = TournamentManager::LEVEL_TO_UNLOCK_LEADERBOARD,
                          .title = "ranking",
                          .pressedAs = "leaderboard"});

// --- Last month's prize

void QueuePrize(const LeaderboardSetting& month) {
  // Only queues the window among the home's pop-ups. Whether the prize is settled is asked again
  // when its turn comes, since it may have been claimed in between.
  DecorSceneController::popUpActionList->emplace_back(Core::Instance(), [month] {
    if (!Leaderboards::IsSettled(month.id) && Utilities::IsCurrentVersionEnough(month.androidVersion))
      Open({month, true});
  });
}

// Only the month's list tells whether there is a prize, so it's fetched before its window opens. Else whoever closes
// that too early would see it again each morning.
void FetchList(const LeaderboardSetting& month) {
  // The last argument passes over an answer kept from earlier in the day. Without a list nothing
  // is queued and nothing marked, so a later visit can try again.
  Leaderboards::Fetch(month.id, WLeaderboard::TOP_PLAYERS_COUNT,
                      {Core::Instance(),
                       [month](const std::optional<LeaderboardData>& list) {
                         if (list) QueuePrize(month);
                       }},
                      true);
}

// A slow cloud tells the months late in a visit.
Routine<> OfferPrize() {
  // All three are needed below: the time to tell which month was the last, the user id for the
  // path of the claim's mark, and the settings to look that month up.
  co_await Until([] {
    return outside->isServerTimeKnown() && !outside->userId().empty() && !Tournaments().leaderboardSettingDict.empty();
  });
  const auto& months = Tournaments().leaderboardSettingDict;
  const auto last = months.find(Leaderboards::LastMonth());
  if (last == months.end()) co_return;
  // The setting is copied into the callback, as the iterator may not outlast a change of the
  // dictionary. A failed check answers true as well, so it offers nothing.
  Leaderboards::CheckIfClaimed(last->first, {Core::Instance(), [month = last->second](bool hasClaimed) {
                                               if (!hasClaimed) FetchList(month);
                                             }});
}

void OnHomeVisit() {
  // The level is the same one that opens the button. The wait runs on the home's controller, while
  // the answers that follow are tied to Core.
  DecorSceneController* home = DecorSceneController::Find();
  if (home && Settings::Get().targetPlatform != TargetPlatform::Amazon &&
      SaveManager::publicData().currentLevelPlayed >= TournamentManager::LEVEL_TO_UNLOCK_LEADERBOARD)
    home->StartRoutine(OfferPrize());
}
const Feature leaderboardPrize("leaderboard", {.onHomeVisit = &OnHomeVisit});

}  // namespace
