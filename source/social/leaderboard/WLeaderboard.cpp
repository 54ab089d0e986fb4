/*
 * Shows one month's standings with podium, own place and prizes, and leads to the claim when the
 * month is over. Init is the entry for each start: it sets the status by the clock, then waits for
 * a month, shows the curtain or fetches. Fetch gets this month's list and then last month's, and
 * only after both does ShowStandings fill the window and store the own rank that ClaimPrize reads.
 * A timer redraws the time each second and calls Init again when the month ends. The status
 * decides on the help and prizes buttons and on the wording of the time.
 */
#include "social/leaderboard/WLeaderboard.h"

#include <algorithm>
#include <cmath>

#include "backend/cloud/BackendManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "foundation/CooldownManager.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WindowManager.h"
#include "social/friends/SocialProfilePicture.h"
#include "social/leaderboard/LeaderboardListItem.h"
#include "social/leaderboard/Leaderboards.h"
#include "social/leaderboard/WLeaderboardClaim.h"
#include "social/tournaments/TournamentManager.h"

template struct Registered<WLeaderboard>;

namespace {

constexpr float TIMEOUT_DURATION = 30;
constexpr int PREVIOUS_TOP_PLAYERS_COUNT = 10;
constexpr float slide = 0.25f, timeHidden = 300;  // so far above its place

// Where the player stands; without points at no place.
UserLeaderboardData OwnRow(const LeaderboardData& month) {
  // The rank comes from up to three sources, and the later one wins: the record, the separate rank
  // unless it's -1, and the position in the list. Index 4 gives rank 5, which agrees with the
  // numbers that ShowStandings counts out for the rows.
  UserLeaderboardData own =
      month.currentPlayerData.value_or(UserLeaderboardData{.id = outside->userId(), .progress = -1});
  if (month.currentPlayerRank != -1) own.rank = month.currentPlayerRank;
  const auto row = std::ranges::find(*month.leaderboard, own.id, &UserLeaderboardData::id);
  if (row != month.leaderboard->end()) own.rank = static_cast<int>(row - month.leaderboard->begin()) + 1;
  return own;
}

}  // namespace

void WLeaderboard::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("timePanel", timePanel)("timeText", timeText)("podium", podium);
  f("place1", place1)("place2", place2)("place3", place3);
  f("list", list)("listRow", listRow)("standings", standings)("empty", empty)("ownPlace", ownPlace);
  f("prizes", prizes)("prizeRows", prizeRows)("rankingButton", rankingButton)("prizesButton", prizesButton);
  f("notReady", notReady)("helpButton", helpButton)("spinner", spinner)("confetti", confetti);
}

// --- What there is to show

void WLeaderboard::InitWithData(const std::any& data) {
  // Given a pointer, any_cast returns null for other or empty data instead of throwing; the window
  // then opens without a month.
  const auto* month = std::any_cast<WLeaderboardData>(&data);
  WrapperClass::LogEvent("Open Leaderboard");
  month ? Init(month->setting, month->needToClaimReward) : Init({}, false);
}

void WLeaderboard::Init(std::optional<LeaderboardSetting> newSetting, bool needToClaimReward) {
  setting = std::move(newSetting);
  // Has to follow the new setting and come before ShowTime, which words its text by the status.
  status = StatusNow();
  // Init runs again when an awaited month comes or the shown one ends, and a second timer must not
  // join the first.
  timer.Kill();
  timePanel->SetActive(setting.has_value());
  if (setting) {
    ShowTime();
    // Lifted by 300 and then moved back by as much: from 100 it jumps to 400 and slides down to
    // 100.
    timePanel->Rect()->anchoredPosition.y += timeHidden;
    TweenAnchoredY(timePanel, timePanel->Rect()->anchoredPosition.y - timeHidden, slide);
    if (status != LeaderboardStatus::Ended) timer = Repeat(this, 1, 1, [this] { UpdateTimer(); }).RealTime();
  }
  // The help window is opened with the setting, so without one there must be no button for it.
  helpButton->SetActive(status != LeaderboardStatus::Ended && setting);
  // Has to come before the next check: StatusNow also says IsStarting when there is no setting,
  // and then the window would show the curtain without waiting for a month.
  if (!setting) return void(StartRoutine(AwaitMonth()));
  if (status == LeaderboardStatus::IsStarting) return ShowNotReady();
  Fetch(needToClaimReward);
}

// The start and the end themselves both still belong to the month, as only times strictly outside
// are sorted out.
LeaderboardStatus WLeaderboard::StatusNow() const {
  if (!setting || outside->now() < setting->startDate) return LeaderboardStatus::IsStarting;
  return outside->now() > setting->endDate ? LeaderboardStatus::Ended : LeaderboardStatus::Ongoing;
}

// Only the curtain hangs there. When the month begins stands above it, if that is known.
void WLeaderboard::ShowNotReady() {
  // Fetch also comes here when the month runs by the clock but the cloud has no list for it, so
  // the status is set and not taken for granted.
  status = LeaderboardStatus::IsStarting;
  for (const Ref<SceneObject>& part : {spinner, list, prizes, rankingButton, prizesButton}) part->SetActive(false);
  podium->Play("OpenPodiumNotReady");
  notReady->object->SetActive(!setting);
  notReady->SetText(
      *BackendManager::IsOnline
          ? outside->translate("leaderboard_not_ready", "This month's list isn't here yet. Come back soon!")
          : outside->translate("no_internet_connection", "The cloud can't be reached. Is it off, or has it moved?"));
}

Routine<> WLeaderboard::AwaitMonth() {
  ShowSpinner();
  co_await While([] { return Tournaments().AreMonthsAwaited(); });
  const auto month = [] {
    const LeaderboardSetting* present = Tournaments().GetCurrentLeaderboardSetting();
    // A month that needs a newer version counts as none, so the wait goes on as if it weren't
    // there.
    return present && Utilities::IsCurrentVersionEnough(present->androidVersion) ? present : nullptr;
  };
  // The first wait ends when the months were loaded, with or without a fitting one. If there is
  // none, the curtain hangs while the second wait goes on until one appears.
  if (!month()) ShowNotReady();
  co_await Until(month);
  Init(*month(), false);
}

// --- Time

void WLeaderboard::ShowTime() {
  // The id "january_2027" gives the key "january", and "January" if there is no translation. An id
  // without an underscore is used whole.
  const std::string key = setting->id.substr(0, setting->id.find('_'));
  const std::string month = Utilities::ToTitleCase(outside->translate(key, key));
  if (status == LeaderboardStatus::Ended)
    return timeText->SetText(
        Utilities::InReadingOrder({month, " - ", outside->translate("leaderboard_ended", "Leaderboard has ended")}));
  const bool isOngoing = status == LeaderboardStatus::Ongoing;
  // Falls below 0 once the start has passed while the window is open, because the status stays as
  // it was; the text then stops at 0.
  const double left = (isOngoing ? setting->endDate : setting->startDate) - outside->now();
  timeText->SetText(
      Utilities::InReadingOrder({month, " - ",
                                 isOngoing ? outside->translate("leaderboard_ends_in", "Leaderboard ends in")
                                           : outside->translate("leaderboard_starts_in", "Leaderboard starts in"),
                                 " ", CooldownManager::GetCooldownTextFromTimeLeft(std::max(left, 0.0))}));
}

// What ends while one looks is drawn anew. What waits for its start doesn't begin by itself.
void WLeaderboard::UpdateTimer() {
  // Starts over with the same month, now as ended, and without a claim.
  if (StatusNow() == LeaderboardStatus::Ended) return Init(setting, false);
  ShowTime();
}

// --- Standings

void WLeaderboard::ShowSpinner() {
  spinner->SetActive(true);
  notReady->object->SetActive(false);
  for (const Ref<SceneObject>& part : {list, prizes, rankingButton, prizesButton}) part->SetActive(false);
  podium->Play("Waiting");
}

// Last month's list tells who wears a medal.
void WLeaderboard::Fetch(bool needToClaimReward) {
  ShowSpinner();
  // Set before the first request, because a kept answer comes back at once and has to find a timer
  // to stop. The one time limit covers both lists.
  timeOut = After(this, TIMEOUT_DURATION, [this] { Fail(); }).RealTime();
  const auto onThisMonth = [this, needToClaimReward](std::optional<LeaderboardData> thisMonth) {
    if (!thisMonth) return Fail();
    // An answer without a list is no failure: both timers stop and the curtain is shown instead of
    // closing the window.
    if (!thisMonth->leaderboard) return timeOut.Kill(), timer.Kill(), ShowNotReady();
    // The rows ask for last month's medals as they are filled, so the standings have to wait until
    // that list is there. This month's list is copied along for them.
    Leaderboards::Fetch(Leaderboards::LastMonth(), PREVIOUS_TOP_PLAYERS_COUNT,
                        {this, [this, needToClaimReward, shown = *thisMonth](std::optional<LeaderboardData> lastMonth) {
                           if (!lastMonth) return Fail();
                           timeOut.Kill();
                           ShowStandings(shown);
                           // Once this window is open: the list may have been there before it.
                           if (needToClaimReward) After(this, slide, [this] { ClaimPrize(ownRank); }).RealTime();
                         }});
  };
  Leaderboards::Fetch(setting->id, TOP_PLAYERS_COUNT, {this, onThisMonth});
}

void WLeaderboard::Fail() {
  // Stopped first, so that a failed request isn't followed by a second failure when the time runs
  // out.
  timeOut.Kill();
  CloseForNoData();
}

void WLeaderboard::ShowStandings(const LeaderboardData& thisMonth) {
  spinner->SetActive(false);
  const std::vector<UserLeaderboardData>& players = *thisMonth.leaderboard;
  // Null for a place that the list doesn't reach: with two players, ShowPodium hides the third
  // place.
  const auto at = [&](std::size_t i) { return i < players.size() ? &players[i] : nullptr; };
  ShowPodium(*place1, at(0));
  ShowPodium(*place2, at(1));
  ShowPodium(*place3, at(2));
  podium->Play("OpenPodium");

  int rank = 0;
  // Takes the player by value, so the rank is written to a copy and the list stays as it came. The
  // rank is the position in the list, counted from 1.
  FillRows(*listRow, players, [&rank](SceneObject& row, UserLeaderboardData player) {
    player.rank = ++rank;
    row.Get<LeaderboardListItem>()->Show(player);
  });
  empty->SetActive(players.empty());
  const UserLeaderboardData own = OwnRow(thisMonth);
  // ClaimPrize reads this later, after the short delay, so it must be set here.
  ownRank = own.rank;
  ownPlace->Show(own);
  ShowPrizes();
  rankingButton->SetActive(true);
  prizesButton->SetActive(status != LeaderboardStatus::Ended);
  ShowPage(false);
}

void WLeaderboard::ShowPodium(SceneObject& place, const UserLeaderboardData* player) {
  place.SetActive(player != nullptr);
  if (!player) return;
  place.FindBelow("Name")->GetBelow<Text>()->SetText(Utilities::TryFixArabicText(player->name));
  place.FindBelow("Progress")->Get<Text>()->SetText(Utilities::AddCommas(player->progress));
  auto* picture = place.FindBelow("Profile")->Get<SocialProfilePicture>();
  picture->UpdateProfileIcon(player->profileFaceName, player->facebookId);
  picture->LeadTo(player->id, player->name);
}

// --- Prizes

void WLeaderboard::ShowPrizes() {
  const std::vector<TournamentPrize>& prizeList = setting->leaderboardPrizes;
  // The window has a fixed number of rows. With 5 rows and 3 prizes the last two are hidden, and
  // prizes beyond the rows aren't shown.
  for (std::size_t i = 0; i < prizeRows.size(); ++i) {
    SceneObject& row = *prizeRows[i];
    row.SetActive(i < prizeList.size());
    if (i >= prizeList.size()) continue;
    const std::string place = std::to_string(i + 1);
    row.FindBelow("Prize Rank")->Get<Text>()->SetText(outside->translate("prize_" + place, "#" + place));
    FillRows(*row.FindBelow("Reward"), Utilities::ParseRegular(prizeList[i].prizes), RewardView::Fill);
  }
}

void WLeaderboard::ClaimPrize(int rank) {
  const TournamentPrize* prize = Leaderboards::PrizeOf(*setting, rank);
  // Without a prize the month is still claimed, with nothing in it, so that it counts as settled
  // and isn't offered again.
  if (!prize) return Leaderboards::Claim(setting->id, {}, {});
  // Tied to this window, as the claim window calls it from outside.
  const Callback<> celebrate(this, [this] { confetti->SetActive(true); });
  Windows().ShowWindow("Decor/WLeaderboardClaim", WLeaderboardClaimData{setting->id, rank, prize->prizes, celebrate});
}

// --- Buttons

void WLeaderboard::OnButtonClick(std::string_view name) {
  if (name == "ranking") ShowPage(false);
  if (name == "grand_prize") ShowPage(true);
  if (name == "up") TurnPage(-1);
  if (name == "down") TurnPage(1);
  if (name == "help") OpenHelp();
}

void WLeaderboard::ShowPage(bool showsPrizes) {
  list->SetActive(!showsPrizes);
  prizes->SetActive(showsPrizes);
  const auto paint = [](SceneObject& button, bool isOpen) {
    button.FindBelow("Face")->Get<Image>()->sprite =
        Core::Instance()->WindowSprite(isOpen ? "yellow_button" : "blue_button");
    button.FindBelow("Label")->Get<Text>()->outlineColor = Color::Parse(isOpen ? "#8A4A0B" : "#10476F", {});
  };
  paint(*rankingButton, !showsPrizes);
  paint(*prizesButton, showsPrizes);
}

// As many rows as are seen at once.
void WLeaderboard::TurnPage(int direction) {
  const float view = standings->object->Rect()->LocalBox().Size().y;
  const float hidden = standings->content->Rect()->LocalBox().Size().y - view;
  // If all rows fit there is nothing to turn, and the division below would have no valid divisor.
  if (hidden <= 0) return;
  const float from = standings->NormalizedPosition().y;
  // The position is 1 at the top and 0 at the bottom. With a view of 400 and rows of 1200, 800 are
  // hidden and a page is 0.5: down leads from 1 to 0.5, then to 0, where the clamp holds it.
  const float to = std::clamp(from - static_cast<float>(direction) * view / hidden, 0.f, 1.f);
  // Both the list's own motion and an earlier page turn have to end first, or they would pull
  // against the new one. A quick second press goes on from where the list is.
  standings->Stop();
  Tweens::Kill(standings.Get());
  TweenValue(standings.Get(), from, to, slide, [this](float y) { standings->SetNormalizedPosition({0, y}); });
}

void WLeaderboard::OpenHelp() {
  // The callback runs when this window closes, so it holds the manager and a copy of the setting
  // and nothing of the window.
  WindowManager* windows = &Windows();
  windows->CloseWindow(Controller(), true, true, {windows, [windows, shown = *setting] {
                                                    windows->ShowWindow("Decor/WLeaderboardHelp", shown);
                                                  }});
}
