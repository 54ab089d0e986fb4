// How the home follows the player's tournaments: a button for the week's and one for the small ones of newcomers, and
// their windows when there is news.

#include <algorithm>
#include <array>
#include <memory>
#include <set>

#include "backend/config/ABTestManager.h"
#include "engine/Image.h"
#include "engine/Random.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Templates.h"
#include "engine/Tween.h"
#include "foundation/CooldownManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"
#include "social/tournaments/TournamentManager.h"
#include "social/tournaments/TournamentPrizes.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"

namespace {

// One that waits for its result comes before one that has begun since.
TournamentManager::Shared Find(bool isMini) {
  TournamentManager::Shared found;
  for (const auto& tournament : Tournaments().GetAllTournamentData()) {
    if (tournament->settings.IsMini() != isMini || !tournament->myTournamentData || tournament->HasClaimed()) continue;
    if (tournament->IsTournamentEnded() && tournament->HasRoom()) return tournament;
    const bool isOpen = tournament->IsTournamentOnGoing() || tournament->IsTournamentInCountdown();
    if (isOpen && (tournament->HasRoom() || !tournament->IsMaxParticipantExceeded())) found = tournament;
  }
  return found;
}

HomeButton::Label LabelOf(const TournamentData& tournament) {
  if (tournament.IsTournamentEnded() && tournament.Rank() == -1) return outside->translate("processing", "Processing");
  if (tournament.IsTournamentEnded())
    return {outside->translate("tournament_result", "Result"), HomeButton::Tone::Ready};
  if (tournament.IsTournamentInCountdown())
    return CooldownManager::GetCooldownTextFromTimeLeft(tournament.CountdownTournamentTimeLeft());
  return HomeButton::TimeLeft(tournament.TournamentTimeLeft());
}

// There is a prize, or a race to join.
bool HasNews(const TournamentData& tournament) {
  if (tournament.HasRoom()) return tournament.Rank() != -1;
  return tournament.IsTournamentOnGoing() &&
         tournament.myTournamentData->progress >= tournament.settings.progressRequiredToJoin;
}

RunState<bool> hasOpened;
RunState<Ref<SceneObject>> hint;

// A variant that is tried out shows newcomers the button of their first race. The hint hangs at it until one is opened.
void ShowHint(SceneObject& button) {
  bool& isNew = SaveManager::privateData().firstTimeUnlockMiniTournament;
  const auto tournament = Find(true);
  if (!isNew || *hasOpened || tournament->HasRoom() || !TournamentManager::HasUnlocked(tournament->settings) ||
      ABTests().GetValue(Constants::AB_MINI_TOURNAMENT_TUTORIAL, 0) != 1 || !HomePopUp::Quiet().done())
    return;
  HomePopUp::NoLongerNew(isNew);
  *hint = Templates::Make("DecorScene/TournamentHint", &button);
  (*hint)->PutFirst();  // the time left stays readable
  SceneObject* hand = (*hint)->Find("Hand");
  TweenAnchoredX(hand, hand->Rect()->anchoredPosition.x - 40, 0.5f).Loop(true);
}

void Open(bool isMini) {
  const auto tournament = Find(isMini);
  if (!tournament) return;
  *hasOpened = true;
  if (*hint) (*hint)->Destroy();
  const auto tell = [](const char* key, const char* fallback) {
    Tooltips().ShowGotSomethingText(outside->translate(key, fallback), {}, {}, 56, 3, true, 1400);
  };
  if (!Utilities::IsCurrentVersionEnough(tournament->settings.androidVersion))
    return tell("newest_version_tournament", "Please update the game to join the tournament.");
  if (tournament->settings.requiredFBLogin && SaveManager::publicData().socialId.empty())
    return tell("tournament_facebook_required", "Connect an account to see this tournament.");
  Windows().ShowWindow("Decor/WTournament", tournament->settings.id);
}

template <bool isMini>
void Refresh(SceneObject& button) {
  constexpr std::array icons{"tournament_gem_icon", "tournament_money_icon", "tournament_coupon_book_icon"};
  const auto prize = static_cast<std::size_t>(TournamentPrizes::MainPrizeOf(Find(isMini)->settings));
  button.FindBelow("Icon")->Get<Image>()->sprite = Sprite::Find(icons.at(prize));
  if (isMini) ShowHint(button);
}

template <bool isMini>
HomeButton::Looks Looks() {
  return {.name = isMini ? "Mini Tournament" : "Tournament",
          .place = HomeButton::Right,
          .order = isMini ? 61 : 60,
          .isWanted = [] { return Find(isMini) != nullptr; },
          .tap = [] { Open(isMini); },
          .label = [] { return LabelOf(*Find(isMini)); },
          .badge = [] { return std::string(HasNews(*Find(isMini)) ? "!" : ""); },
          .opensAt = isMini ? TournamentManager::LEVEL_TO_UNLOCK_MINI_TOURNAMENT
                            : TournamentManager::LEVEL_TO_UNLOCK_REG_TOURNAMENT,
          .title = "tournament",
          .refresh = &Refresh<isMini>};
}

const HomeButton week(Looks<false>());
const HomeButton small(Looks<true>());

// --- News, when the player comes home

RunState<std::set<std::string>> shown;                  // windows that came up in this run, by tournament
RunState<std::set<std::string>> tournamentsWithResult;  // and those with a result
RunState<std::set<std::string>> awaited;                // of which this visit asks for the result

bool IsShown(const TournamentSetting& tournament) {
  return SaveManager::publicData().currentLevelPlayed >= (tournament.IsMini()
                                                              ? TournamentManager::LEVEL_TO_SHOW_MINI_TOURNAMENT
                                                              : TournamentManager::LEVEL_TO_SHOW_REG_TOURNAMENT);
}

// When its turn comes; once in a run.
void QueueWindow(const TournamentSetting& tournament) {
  if (!Utilities::IsCurrentVersionEnough(tournament.androidVersion)) return;
  DecorSceneController::popUpActionList->emplace_back(Core::Instance(), [id = tournament.id] {
    if (shown->insert(id).second) HomePopUp::Open("Decor/WTournament", id);
  });
}

// Closed, it leads to the tournament, which needn't come by itself then.
void QueueLeagueHelp(const TournamentSetting& tournament) {
  DecorSceneController::popUpActionList->emplace_back(Core::Instance(), [id = tournament.id] {
    if (SaveManager::privateData().firstTimeUnlockTournament && HomePopUp::Open("Decor/WLeagueHelp", id))
      shown->insert(id);
  });
}

// The window itself shows how the player's row moves there, from the place that was seen last. After points were earned
// it comes in any case.
void ShowNewPlace(const TournamentData& tournament) {
  TournamentManager& tournaments = Tournaments();
  const std::string& id = tournament.settings.id;
  const int before = tournaments.PrevRank(id);
  if (before == -1) return tournaments.SetPrevRank(id, tournament.Place());
  if (before == tournament.Place() || !SaveManager::privateData().showTournamentPopUp) return;
  const bool hasPoints = std::erase(tournaments.gonnaShowTournamentId, id) > 0;
  if (hasPoints) shown->erase(id);
  if (hasPoints || !HomePopUp::IsCalm()) QueueWindow(tournament.settings);
}

// A result may come at any moment of a visit. After too many windows it waits for the next one, and the button tells
// of it.
Routine<> ShowResult(std::string id) {
  co_await Until([id] {
    const auto tournament = Tournaments().GetTournamentData(id);
    return !tournament || !tournament->ranking.empty();  // the window has nothing to wait for
  });
  co_await HomePopUp::Quiet();
  if (!Tournaments().GetTournamentData(id)) co_return;  // the player was quicker, and has the prize
  if (!HomePopUp::HasRoom(2)) co_return;
  HomePopUp::Open("Decor/WTournament", id);
  co_await HomePopUp::Read(2);  // the new league, too
}

// The cloud ranks the rooms half a minute after the end, and many players wait for it at once: each asks at a moment
// of its own, and ever more rarely. Another account may sign in meanwhile: then the race is gone.
Routine<> AwaitResult(std::string id) {
  const auto find = [id] { return Tournaments().GetTournamentData(id); };
  co_await While([find] { return find() && !find()->IsTournamentEnded(); });
  float wait = Random::Range(32.f, 48.f);
  for (int tries = 0; tries < 6 && find() && find()->Rank() == -1; ++tries, wait *= 2) {
    co_await Seconds(wait);
    if (find() && find()->Rank() == -1) find()->LoadMyProgressInThisTournament(true);
  }
}

void OnRead(const TournamentData& tournament) {
  HomeButton::RefreshAll();
  DecorSceneController* home = DecorSceneController::Find();
  if (home && tournament.HasRoom() && tournament.Rank() == -1 && awaited->insert(tournament.settings.id).second)
    home->StartRoutine(AwaitResult(tournament.settings.id));
  if (home && tournament.Rank() != -1 && !tournament.HasClaimed() &&
      Utilities::IsCurrentVersionEnough(tournament.settings.androidVersion) &&
      tournamentsWithResult->insert(tournament.settings.id).second)
    home->StartRoutine(ShowResult(tournament.settings.id));
}

void Check(const TournamentData& tournament) {
  OnRead(tournament);
  const TournamentSetting& settings = tournament.settings;
  if (tournament.HasRoom()) {
    if (!tournament.HasClaimed() && tournament.Rank() == -1) ShowNewPlace(tournament);
    return;
  }
  const bool canJoin = tournament.IsTournamentInCountdown() || tournament.IsTournamentOnGoing();
  if (!canJoin || tournament.IsMaxParticipantExceeded() || settings.IsMini()) return;
  if (SaveManager::privateData().firstTimeUnlockTournament && TournamentManager::HasUnlocked(settings))
    QueueLeagueHelp(settings);
  if (!HomePopUp::IsCalm()) QueueWindow(settings);
}

// Races stay for weeks, so that nobody misses a prize. Those that are long over concern only who was in them.
bool MayConcern(const TournamentData& tournament) {
  const std::string& id = tournament.settings.id;
  return tournament.settings.endDate.AddDays(14) > outside->now() ||
         id == SaveManager::privateData().miniTournamentJoined ||
         SaveManager::publicData().tournamentParticipated.contains(id);
}

// The player's entry tells whether levels count, whether there is a button, and what is new.
void Read(const TournamentData& wanted) {
  if (!outside->isServerTimeKnown() || outside->userId().empty()) return;
  if (!MayConcern(wanted) || wanted.HasClaimed() || !IsShown(wanted.settings)) return;
  if (wanted.settings.requiredFBLogin && SaveManager::publicData().socialId.empty()) return;
  TournamentManager* tournaments = Core::Instance()->tournamentManager;
  for (const auto& tournament : tournaments->GetAllTournamentData()) {
    if (tournament.get() != &wanted) continue;
    // Weak: the race keeps this for its next try.
    const auto check = [weak = std::weak_ptr(tournament)] {
      if (const auto race = weak.lock()) Check(*race);
    };
    tournament->LoadMyProgressInThisTournament(true, {tournaments, check});
  }
}

// Others may be announced or begin while the player is at home.
void Follow() {
  tournamentsWithResult->clear();
  awaited->clear();
  TournamentManager* tournaments = Core::Instance()->tournamentManager;
  const auto listen = [tournaments](Event<const TournamentData&>& event, void (*hear)(const TournamentData&)) {
    event.Remove(tournaments);
    event.Add(tournaments, hear);
  };
  listen(tournaments->NewTournamentAdded, &Read);
  listen(tournaments->NewTournamentCountdownStarted, &Read);
  listen(tournaments->MyTournamentDataChanged, &OnRead);
  listen(tournaments->TournamentUserDataFetched, [](const TournamentData&) { HomeButton::RefreshAll(); });
  for (const auto& tournament : tournaments->GetAllTournamentData()) Read(*tournament);
}

// What another device has won meanwhile is read before anything is added to it.
void ReadAnew() {
  Tournaments().ForgetLevels();
  for (const auto& [id, tournament] : Tournaments().tournamentDataDict) tournament->Outdate();
}

const Feature tournamentsFeature("tournaments", {.onHomeVisit = &Follow, .onRecordReplaced = &ReadAnew});

}  // namespace
