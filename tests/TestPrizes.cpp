/*
 * Wins prizes shortly before midnight, claims them on a later day and checks that the purse grows
 * by exactly one prize. A table holds a row for each kind of prize, with functions that win it,
 * list its content and tap its claim button; one test runs the rows with a cloud that answers and
 * with one that is down at the first tap. BeginVisit has to run after each start of the game, as
 * it fetches races, votes and events again, which the taps rely on.
 */
#include <atomic>

#include "CloudGame.h"
#include "Winner.h"
#include "engine/Button.h"
#include "engine/Random.h"
#include "events/RemoteEventManager.h"
#include "events/calendar/WCalendarEvent.h"
#include "events/daily/WDailyBonus.h"
#include "events/movescollector/WMovesCollector.h"
#include "events/weekend/WOpenEventBox.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/RewardTexts.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WVotingResult.h"
#include "shell/windows/WindowManager.h"
#include "social/leaderboard/Leaderboards.h"
#include "social/tournaments/TournamentManager.h"
#include "social/tournaments/TournamentPrizes.h"

namespace {

using Rewards = std::vector<std::string>;

// The functions are plain pointers, so lambdas in the table can't capture anything and find their
// race, contest or window through the game's managers.
struct WonPrize {
  std::string what;
  DateTime won, claimed;  // with a midnight between them
  void (*win)();
  Rewards (*content)();
  void (*tap)();  // as its window does
  // Without a cloud, a tap on such a prize must leave the purse as it was; the others are paid at
  // once.
  bool needsCloud = true;
  bool staysOpen = false;  // its window is there over midnight, and has to be answered
};

// --- A race with prizes on the way

TournamentData* RaceWon() { return Tournaments().GetTournamentData("tournament_20260309").get(); }

void LookAtRaceWon() {
  if (RaceWon()) RaceWon()->LoadMyProgressInThisTournament(false);
  Game::Frames(0.5f);
}

// The first place, with all that there is on the way.
void WinRace() {
  Winner::Join(RaceWon()->settings.id);
  LookAtRaceWon();
  for (int levels = 0; levels < 6; ++levels) Winner::Win();
}

// Lists the prizes as Reduced returns them, not as the settings hold them, and joins those of all
// steps.
Rewards StepsOfRace() {
  Rewards all;
  for (const TournamentProgressPrize& step : RaceWon()->settings.tournamentProgressPrizes)
    for (const std::string& reward : TournamentPrizes::Reduced(*RaceWon(), step.prizes)) all.push_back(reward);
  return all;
}

// TapRace calls nothing but Claim, so this list expects that one call to pay the unclaimed steps
// together with the prize for the place.
Rewards AllOfRace() {
  Rewards all = StepsOfRace();
  for (const std::string& reward : TournamentPrizes::OfPlace(*RaceWon(), RaceWon()->Rank())) all.push_back(reward);
  return all;
}

// After a restart, HasClaimed depends on the progress that BeginVisit has loaded.
void TapRace() {
  if (RaceWon() && !RaceWon()->HasClaimed()) TournamentPrizes::Claim(*RaceWon(), {});
}

void TapSteps() {
  // A step stays due while the cloud is down, so the limit of six ends the loop then. The frames
  // inside let an answer arrive before the next step is looked at.
  for (int steps = 0; steps < 6 && TournamentPrizes::IsStepDue(*RaceWon()); ++steps) {
    TournamentPrizes::ClaimStep(*RaceWon(), {});
    Game::Frames(0.1f);
  }
}

// --- The others

const Rewards prizeOfMonth{"300 money", "10 gem"};

void TapContest() {
  const std::string id = VotingService::Instance()->Visible()->votingId;
  // A result window that is still open is used again, not opened a second time.
  if (!World::Find<WVotingResult>())
    Windows().ShowWindow("Decor/WVotingResult", WVotingResultData{id, VotingUserData{.starRate = -5}, false});
  World::Find<WVotingResult>()->OnButtonClick("claim");
}

// --- Those that the game keeps itself

void TapChest() {
  const WeeklyEvent::Event* weekend = WeeklyEvent::Instance().currentActiveEvent();
  if (!weekend || !weekend->HasLeftChest()) return;
  Windows().ShowWindow("Decor/WOpenEventBox");
  Game::Frames(0.1f);
  World::Find<WOpenEventBox>()->OnButtonClick("ok");
}

void WinMoves() {
  MovesCollector::Instance().AddMovesCount(40);
  Windows().ShowWindow("Decor/WMovesCollector", WMovesCollectorData{});
}

void TapMoves() {
  if (const auto* basket = World::Find<WMovesCollector>())
    for (Button* button : basket->object->GetAllBelow<Button>())
      if (button->object->name == "Claim Button") button->clicked();
}

// Its door takes some time to open.
void TapDoor() {
  Game::Frames(2);
  if (auto* tree = World::Find<WCalendarEvent>()) tree->OnButtonClick("close");
}

// One that holds coins.
void TurnCard() {
  SceneObject* cards = Windows().ShowWindow("Decor/WDailyBonus");
  Game::Frames(0.1f);
  // Tries seeds until a draw gives the wanted card, so the deck has to hold one.
  std::uint64_t seed = 0;
  do Random::Seed(++seed);
  while (DailyCards().Draw() != "50 money");
  // The trial draw has used up random numbers. Setting the seed again lets the window's own draw,
  // made on the click, give the same card.
  Random::Seed(seed);
  cards->Get<WDailyBonus>()->cardItems.front()->Get<Button>()->clicked();
}

void TapCards() {
  if (auto* cards = World::Find<WDailyBonus>()) cards->OnButtonClick("claim");
}

// The race of 9 March serves two rows: at 0:05 on 10 March it still runs and its steps are claimed
// alone, at 0:05 on 11 March steps and place come together.
const WonPrize wonPrizes[]{
    {.what = "a race, with all that was reached on the way",
     .won = {2026, 3, 10, 23, 50},
     .claimed = {2026, 3, 11, 0, 5},
     .win = &WinRace,
     .content = &AllOfRace,
     .tap = &TapRace},
    {.what = "prizes for points while the race still runs",
     .won = {2026, 3, 9, 23, 50},
     .claimed = {2026, 3, 10, 0, 5},
     .win = &WinRace,
     .content = &StepsOfRace,
     .tap = &TapSteps},
    {.what = "a month",
     .won = {2026, 3, 31, 23, 50},
     .claimed = {2026, 4, 1, 0, 5},
     .win = [] {},
     .content = [] { return prizeOfMonth; },
     .tap = [] { Leaderboards::Claim("march_2026", prizeOfMonth, {}); }},
    {.what = "a contest",
     .won = {2027, 3, 3, 23, 50},
     .claimed = {2027, 3, 6, 0, 5},
     .win = &Winner::HandInDesign,
     .content = [] { return Rewards{"100 money", "20 gem", "15-5 free_decor"}; },
     .tap = &TapContest},
    {.what = "a chest of the weekend, until the next one is announced",
     .won = {2026, 3, 8, 23, 50},
     .claimed = {2026, 3, 12, 0, 5},
     .win =
         [] {
           SaveManager::playerData().weeklyEventFailCount.resize(3);  // as its levels do, which aren't fetched here
           for (int stage = 0; stage < 3; ++stage) WeeklyEvent::Instance().CompleteLevel(5);
         },
     .content = [] { return Rewards{"5 gem"}; },
     .tap = &TapChest,
     .needsCloud = false},
    {.what = "Friday's basket",
     .won = {2026, 3, 6, 23, 50},
     .claimed = {2026, 3, 7, 0, 5},
     .win = &WinMoves,
     .content = [] { return Rewards{"100 money"}; },
     .tap = &TapMoves,
     .needsCloud = false,
     .staysOpen = true},
    {.what = "a door of the calendar",
     .won = {2026, 12, 8, 23, 50},
     .claimed = {2026, 12, 9, 0, 5},
     .win = [] { Windows().ShowWindow("Decor/WCalendarEvent"); },
     .content = [] { return Rewards{"5 gem"}; },
     .tap = &TapDoor,
     .needsCloud = false,
     .staysOpen = true},
    {.what = "a card of the day",
     .won = {2026, 3, 4, 23, 50},
     .claimed = {2026, 3, 5, 0, 5},
     .win = &TurnCard,
     .content = [] { return Rewards{"50 money"}; },
     .tap = &TapCards,
     .needsCloud = false,
     .staysOpen = true},
};

// --- What the player has

nlohmann::json Purse() {
  // One JSON value lets a single comparison cover coins, gems and furniture, of which the number
  // of pieces counts.
  const PrivateData& player = SaveManager::privateData();
  return {{"coins", player.totalCoins}, {"gems", player.totalGems}, {"furniture", player.freeDecorSaveDatas.size()}};
}

// Pays nothing: it adds the rewards to a copy of the present purse. For "300 money" and "10 gem",
// coins grow by 300 and gems by 10; rewards of other types are left out.
nlohmann::json PurseWith(const Rewards& rewards) {
  nlohmann::json purse = Purse();
  for (const RegularData& reward : Utilities::ParseRegular(rewards))
    for (const auto& [type, name] :
         {std::pair(RegularType::Money, "coins"), {RegularType::Gem, "gems"}, {RegularType::FreeDecor, "furniture"}})
      if (reward.type == type) purse[name] = purse[name].get<int>() + reward.amount;
  return purse;
}

void BeginVisit() {
  SaveManager::publicData().currentLevelPlayed = 50;
  SaveManager::privateData().dialogueShowed.assign(200, true);
  Tournaments().Init({});
  VotingService::Instance()->FetchAllVotingSettingsData();
  RemoteEvents().Init();
  Game::Frames(0.3f);
  // Comes after the frames above, in which the answers about events can arrive.
  WeeklyEvent::Instance().OnHomeVisit();
  Game::Frames(0.3f);
  LookAtRaceWon();
}

}  // namespace

TEST_CASE("What was won before midnight comes after it, and once, also when the first tap finds no cloud") {
  for (const WonPrize& prize : wonPrizes)
    for (const bool hasCloud : {true, false}) {
      CAPTURE(prize.what);
      CAPTURE(hasCloud);
      // The cloud reads its time through the lambda, so this has to outlive it and is declared
      // first. Being atomic, it can be changed while the cloud is running.
      std::atomic<std::int64_t> now = prize.won.UnixMilliseconds();
      CloudFixture cloud([&now] { return now.load(); });
      CloudGame game(cloud.address);
      BeginVisit();
      prize.win();
      Game::Frames(0.5f);

      now = prize.claimed.UnixMilliseconds();
      // A restart would close the windows that have to be open over midnight.
      if (!prize.staysOpen) {
        game.Restart();
        BeginVisit();
      }
      // Both are taken before the first tap, because PurseWith starts from what the purse holds
      // now.
      const nlohmann::json before = Purse(), after = PurseWith(prize.content());
      // Without this, a prize that is worth nothing would pass the checks below.
      CHECK(before != after);
      if (!hasCloud) {
        cloud.Stop();
        Game::Frames(1);
        prize.tap();
        Game::Frames(1);
        CHECK(Purse() == (prize.needsCloud ? before : after));
        cloud.Restart();
        // Gives the game time to find the cloud again before the next taps.
        Game::Frames(8);
      }
      // Two taps more, and still one prize in all, whether or not the tap without a cloud has paid
      // already.
      for (int taps = 0; taps < 2; ++taps) prize.tap();
      Game::Frames(1);
      CHECK(Purse() == after);
      // The claim has to be remembered beyond the running game, so a tap after a restart must
      // change nothing.
      game.Restart();
      BeginVisit();
      prize.tap();
      Game::Frames(1);
      CHECK(Purse() == after);
    }
}
