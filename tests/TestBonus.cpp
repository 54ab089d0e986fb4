/*
 * Plays levels that are won at once and follows the bonus that turns the moves left into bombs or
 * rockets and coins. WonLevel makes the winning tap in its constructor, so each test starts behind
 * it and steps from mode to mode with RunUntil until NA. Moves, score and coins are read from the
 * shared session, what must last from SaveManager and IAPChest.
 */
#include "LevelFixture.h"
#include "board/GameStatus.h"
#include "board/SlotGenerator.h"
#include "economy/offers/IAPChest.h"
#include "foundation/SaveManager.h"
#include "session/levelend/AirstrikeBonus.h"
#include "session/levelend/BombsBonus.h"
#include "session/rules/MatchClickRule.h"
#include "shell/Core.h"

using enum PlayingMode;

namespace {

// A level that is won with its first tap, the two red chips at the lower left.
struct WonLevel : Level {
  // The goal is two red chips, so the tap at the end meets it and costs one move: of 13 moves, 12
  // are left for the bonus.
  WonLevel(const Rows& rows, int moves, const char* bonus) : Level(rows, moves) {
    UseGameTemplates();
    Use<MatchClickRule>();
    AskFor('r', 2);
    design.bonus = Content::GetTemplate<CompleteBonus>(bonus);
    Core::Instance()->Init();
    refills = true;
    Start();
    session = SessionInfo::current.Share();
    Played<MatchClickRule>().Tap(&At(0, 0));
  }
  // Holding a share keeps the counts readable, whatever becomes of SessionInfo::current when the
  // level ends.
  std::shared_ptr<SessionInfo> session;
};

const Rows field{"gbygbygb",  //
                 "bygbygby",  //
                 "rrbygbyg"};

}  // namespace

TEST_CASE("All moves left turn into bombs, eight in a wave, and none of them stays") {
  WonLevel level(field, 13, "BombBonus");
  level.RunUntil(Bonus);
  CHECK(level.session->GetMovesCount() == 11);  // the first bomb is on its way
  GameStatus::Counts counted = GameStatus::Instance().CurrentSessionStatus();
  CHECK(counted[Status::destroy_tile_any] == 2);
  const std::vector<PlayingMode> wave = level.RunUntil(Gravity);
  CHECK(wave.front() == Bonus);
  // Of the 12 moves left after the tap, the wave took eight.
  CHECK(level.session->GetMovesCount() == 4);
  CHECK(ILiveContent::Count<IBomb>() == 0);
  level.RunUntil(NA, 60);
  CHECK(level.session->GetMovesCount() == 0);
  // 62 here and 58 in the level of nine moves fit 50 coins plus one for each move left after the
  // tap, 12 and 8.
  CHECK(level.session->bonusCoins == 62);
  counted[Status::use_moves] += 11;  // chips and bombs count no more
  CHECK(GameStatus::Instance().CurrentSessionStatus() == counted);
}

TEST_CASE("Who closes the game during the bonus has won the level all the same") {
  WonLevel level(field, 13, "BombBonus");
  SaveManager::publicData().currentLevelPlayed = 25;
  REQUIRE(IAPChest::Instance().ActivateAvailableOfferForButtonID());
  level.RunUntil(Bonus);
  // The file is read while the bonus has just begun, and already holds the next level, the chest's
  // items and all the coins. The checks after the skip show that the end of the bonus doesn't add
  // them a second time.
  const auto next = SaveManager::LoadGame();
  REQUIRE(next);
  CHECK(next->publicData.currentLevelPlayed == 26);
  CHECK(next->privateData.treasureChestOffer.front().itemCollected == 40);
  CHECK(next->privateData.totalCoins == SaveManager::INITIAL_COINS + 62);
  level.session->bonusSkipped = true;
  level.RunUntil(NA);
  CHECK(SaveManager::publicData().currentLevelPlayed == 26);
  CHECK(IAPChest::Instance().CurrentOfferProgress() == 40);
  CHECK(SaveManager::privateData().totalCoins == SaveManager::INITIAL_COINS + 62);
}

TEST_CASE("A bonus for which there is no room ends") {
  WonLevel level({"rr##"}, 9, "BombBonus");
  // Without refills the tap empties the only two places, so no chip is left that could become a
  // bomb.
  level.refills = false;
  CHECK(level.RunUntil(NA, 30).back() == NA);
  CHECK(level.session->bonusCoins == 58);
}

TEST_CASE("Who skips the bonus sees no more of it, and gets the same") {
  WonLevel level(field, 13, "BombBonus");
  level.RunUntil(Bonus);
  level.Run(0.1f);
  level.session->bonusSkipped = true;
  CHECK(level.RunUntil(NA) == std::vector{Bonus, NA});
  CHECK(level.session->GetMovesCount() == 4);  // a wave that has begun is placed
  CHECK(level.session->bonusCoins == 62);
}

TEST_CASE("An airstrike spends a move for each rocket that hits") {
  WonLevel level(field, 4, "AirstrikeBonus");
  level.RunUntil(Bonus);
  const int score = level.session->GetScore();
  level.Run(0.05f);
  // Three is what the tap left: unlike the first bomb, a rocket under way hasn't cost its move
  // yet.
  CHECK(level.session->GetMovesCount() == 3);
  level.RunUntil(NA, 30);
  CHECK(level.session->GetMovesCount() == 0);
  CHECK(level.session->GetScore() > score);
}
