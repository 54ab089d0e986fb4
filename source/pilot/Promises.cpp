/*
 * While a level is played, keeps a list of what the counters beside the board will bring, and
 * compares it with what the player owns once the home scene is there. Check does both: it rebuilds
 * the list on each call until the level is won, then leaves it alone. Each promise carries a
 * function that reads the owned amount later, when the board's counters may be gone.
 */
#include "pilot/Promises.h"

#include <algorithm>
#include <utility>

#include "board/GameStatus.h"
#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "engine/Clock.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "events/movescollector/MovesCollector.h"
#include "events/seasonal/SeasonCounter.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "session/FieldAssistant.h"
#include "social/tournaments/TournamentCounter.h"
#include "social/tournaments/TournamentManager.h"
#include "vaza/home/DecorSceneController.h"

namespace {

int CouponCount() { return SaveManager::privateData().totalSeasonalCurrency; }
int Moves() { return MovesCollector::Instance().currentMovesCount(); }

// Found by its name: the game may have been started again. One that the cloud hasn't told of yet can't be missed.
int PointsIn(const std::string& race, int expected) {
  // A race that isn't found, or whose HasRoom is false, answers with the expected number itself,
  // so Check finds nothing missing.
  const auto found = Tournaments().GetTournamentData(race);
  return found && found->HasRoom() ? found->myTournamentData->progress : expected;
}

}  // namespace

// The last state before the win counts. What a midnight ends needn't be there any more.
std::string Promises::Check() {
  if (!DecorSceneController::Find()) {
    if (!FieldAssistant::main || !SessionInfo::current) return {};
    // From the win on the list is no longer rebuilt, so it keeps what the last call before it saw.
    isWon = GameStatus::Instance().CurrentSessionStatus()[Status::complete_level] > 0;
    if (isWon) return {};
    promises = OfThisLevel();
    day = Clock::UtcNow().Date();
    return {};
  }
  std::string missing;
  // Emptying the list while reading it makes the comparison happen once for each win; later calls
  // at home loop over nothing. Promises of a level that wasn't won are dropped here too. Of
  // several that fall short, the last one is told.
  for (const Promise& promise : std::exchange(promises, {}))
    if (isWon && day == Clock::UtcNow().Date() && promise.owned() < promise.expected)
      missing = "a won level promised " + std::to_string(promise.expected) + " " + promise.what + ", and home has " +
                std::to_string(promise.owned());
  return missing;
}

std::vector<Promises::Promise> Promises::OfThisLevel() {
  std::vector<Promise> all;
  // Reads the number back from the label, so what counts is the text that the player saw.
  const auto shownBy = [](const auto& counter) { return Utilities::ParseNumber(counter.amount->text); };
  if (const auto* season = World::Find<SeasonCounter>())
    all.push_back({"coupons", CouponCount() + shownBy(*season), &CouponCount});
  if (const auto* counter = World::Find<TournamentCounter>(); counter && counter->tournament->HasRoom()) {
    const std::string race = counter->tournament->settings.id;
    // With 120 points so far and a counter that shows 15, 135 are expected.
    const int points = counter->tournament->myTournamentData->progress + shownBy(*counter);
    all.push_back({"points in " + race, points, [race, points] { return PointsIn(race, points); }});
  }
  const MovesCollector& basket = MovesCollector::Instance();
  // The basket holds no more than its last target: with 30 moves in it, 12 left in the level and a
  // last target of 40, the promise is 40 and not 42.
  if (basket.IsOpen() && LevelData::Instance()->IsNormal())
    all.push_back({"moves in the basket",
                   std::min(Moves() + SessionInfo::current->GetMovesCount(), basket.LastTarget()), &Moves});
  return all;
}
