/*
 * Tests the daily gifts: the login bonus, the fortune wheel with its box, and the cards. The
 * fixture declares the server's time known, seeds the random numbers and sets the date, and the
 * tests move the clock by hand to let days pass. Results are read from what the features return
 * and from the private save record, which some cases damage on purpose to see the features
 * recover. Chances are checked by drawing thousands of times and allowing a tolerance.
 */
#include <map>
#include <set>

#include "GameFixture.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "events/daily/DailyCards.h"
#include "events/daily/FortuneWheel.h"
#include "events/daily/LoginBonus.h"
#include "events/daily/WBonus.h"
#include "events/daily/WLoginBonus.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

namespace {

struct Player : Game {
  Player() {
    Core::Instance()->Init();
    outside->isServerTimeKnown = [] { return true; };
    // With a fixed seed the draws repeat from run to run, which the checks on frequencies rely on.
    Random::Seed(1);
    Clock::SetUtcNow(DateTime(2026, 3, 1, 12));
    SaveManager::publicData().currentLevelPlayed = 40;
  }
  static void NextDay() { Clock::SetUtcNow(Clock::UtcNow().AddDays(1)); }
  // The gift that is due, if there is one.
  static std::vector<LoginBonus::Gift> Due() {
    // The list can be empty, so whoever takes its first element must know that a gift is due.
    std::vector<LoginBonus::Gift> page = LoginBonus::Page(7);
    std::erase_if(page, [](const auto& gift) { return gift.state != LoginBonus::Gift::State::Due; });
    return page;
  }

  PrivateData& record = SaveManager::privateData();
};

}  // namespace

TEST_CASE_FIXTURE(Player, "The login bonus counts days with a visit, and waits for its gifts to be claimed") {
  // A sample of the prizes by counted day. On other gift days just the day's number is compared.
  const std::map<int, std::string> gifts{
      {1, "100 money"}, {2, "10 infinite_life"}, {7, "20 gem"},          {10, "150 money"}, {15, "2 double_drill"},
      {75, "30 gem"},   {80, "200 money"},       {85, "3 double_drill"}, {110, "30 gem"},   {115, "200 money"}};
  int counted = 0;
  // The passes and the counted days drift apart, since each third pass has no visit: pass 4 is
  // counted day 3. The step in the loop's head also runs after continue, so the clock moves on in
  // skipped passes too.
  for (int day = 1; counted < 120; ++day, NextDay()) {
    if (day % 3 == 0) continue;  // no visit
    LoginBonus::CheckLoginBonus();
    LoginBonus::CheckLoginBonus();  // home again on the same day
    CHECK(record.totalLoginDays == ++counted);
    CHECK(LoginBonus::IsDue() == (Due().size() == 1));
    // Gifts come on the first seven counted days and then on each fifth: 10, 15, 20 and so on.
    const bool isGiftDay = counted <= 7 || counted % 5 == 0;
    REQUIRE(LoginBonus::IsDue() == isGiftDay);
    if (!isGiftDay) continue;
    CHECK(Due()[0].day == counted);
    if (gifts.contains(counted)) CHECK(Due()[0].prize == gifts.at(counted));
    // While a gift waits, a visit on the following day adds nothing, so the extra day here doesn't
    // put counted out of step.
    if (counted % 10 == 0) {  // left unclaimed, it waits
      NextDay();
      LoginBonus::CheckLoginBonus();
      CHECK(record.totalLoginDays == counted);
    }
    LoginBonus::Claim(Due()[0]);
    CHECK_FALSE(LoginBonus::IsDue());
  }
}

TEST_CASE_FIXTURE(Player, "Who claims a gift is sent away until tomorrow only if today brings no other") {
  LoginBonus::CheckLoginBonus();
  NextDay();
  // Yesterday's gift is taken before today's visit is counted, so today still has the second one
  // to bring.
  LoginBonus::Claim(Due()[0]);
  CHECK_FALSE(LoginBonus::ComesTomorrow());
  LoginBonus::CheckLoginBonus();
  LoginBonus::Claim(Due()[0]);
  CHECK(LoginBonus::ComesTomorrow());

  record.totalLoginDays = record.lastDayLoginBonusClaimed = 75;  // the next one comes after five days
  // Seven daily gifts and fourteen more from day 10 to day 75 make 21, so the last one has index
  // 20.
  record.lastIndexLoginBonusClaimed = 20;
  CHECK_FALSE(LoginBonus::ComesTomorrow());
}

TEST_CASE_FIXTURE(Player, "After the last daily reward the window turns to the login bonus that is due") {
  record.dailyRewards["gems"] = {Clock::UtcNow().AddDays(-1), "gems", 3, 3, {"20 gem"}};
  // The login gift has to be due before the window opens, or there would be nothing to turn to.
  LoginBonus::CheckLoginBonus();
  SceneObject* window = Windows().ShowWindow("Decor/WBonus");
  auto* bonus = window->Get<WBonus>();
  Frames(0.5f);
  CHECK_FALSE(bonus->loginBonusWindow->object->IsActive());
  bonus->OnButtonClick("claim_all");
  CHECK(record.totalGems == 20);
  Frames(1.5f);
  CHECK(bonus->loginBonusWindow->object->IsActive());
}

TEST_CASE_FIXTURE(Player, "A clock that was wrong once and damaged numbers don't end the login bonus") {
  // A last visit dated a year ahead must not stop the counting until that date comes.
  record.lastLoginBonusIncrease = Clock::UtcNow().AddDays(365);
  record.lastIndexLoginBonusClaimed = 99;
  LoginBonus::CheckLoginBonus();
  CHECK(record.totalLoginDays == 1);
  CHECK(LoginBonus::Page(7).size() == 7);
  // A date just one day ahead is respected, and this visit isn't counted.
  record.lastLoginBonusIncrease = Clock::UtcNow().AddDays(1);
  LoginBonus::CheckLoginBonus();
  CHECK(record.totalLoginDays == 1);
}

TEST_CASE_FIXTURE(Player, "The wheel's prizes stay for a day, and each slot wins as often as it should") {
  FortuneWheel& wheel = FortuneWheel::Instance();
  const std::vector<std::string> today = wheel.Rewards();
  REQUIRE(today.size() == 8);
  CHECK(today[1] == "30 money");
  CHECK(record.fortuneWheelData.todayRewards == today);

  constexpr int draws = 20'000;
  std::map<int, int> wins;
  for (int i = 0; i < draws; ++i) ++wins[FortuneWheel::RandomSpinReward()];
  constexpr int percent[] = {5, 15, 5, 20, 10, 10, 10, 25};
  // Approx allows epsilon times one more than the value: a slot of 5 percent may be off by about
  // 0.9 points, while chance moves it by some 0.15 in 20,000 draws.
  for (int slot = 0; slot < 8; ++slot) CHECK(wins[slot] * 100. / draws == doctest::Approx(percent[slot]).epsilon(0.15));

  record.fortuneWheelData.todayRewards = {"3 gem", "nothing"};  // a damaged record
  SaveManager::SaveGame();
  // The damaged prizes have to come back from the save; after the new Init the wheel must offer a
  // full set of eight.
  Restart();
  Core::Instance()->Init();
  CHECK(FortuneWheel::Instance().Rewards().size() == 8);
}

TEST_CASE_FIXTURE(Player, "The wheel rests after a spin, and five of them fill its box") {
  FortuneWheel& wheel = FortuneWheel::Instance();
  CHECK(wheel.WheelCooldownIsOver());
  // One spin more than the box needs: the count stays at 5, while the wait starts anew at 600.
  for (int spin = 1; spin <= 6; ++spin) {
    CAPTURE(spin);
    wheel.OnSpinComplete();
    CHECK(wheel.CurrentClaimCount() == std::min(spin, 5));
    CHECK(wheel.GetNextSpinTime() == doctest::Approx(600));
  }
  CHECK(wheel.BoxCanClaim());
  std::set<int> gems;
  for (int i = 0; i < 200; ++i) gems.insert(FortuneWheel::RandomBoxReward().at(0).amount);
  CHECK(gems == std::set{3, 4, 5});
  wheel.ClaimWheelBox();
  CHECK_FALSE(wheel.BoxCanClaim());
  // The last spin now lies in the future. The wheel is free then, instead of locked until the
  // clock has caught up.
  Clock::SetUtcNow(Clock::UtcNow().AddHours(-1));  // the device's clock is put back
  CHECK(wheel.WheelCooldownIsOver());
}

TEST_CASE_FIXTURE(Player, "No card comes twice a day") {
  std::map<std::string, int> first;
  constexpr int days = 5000;
  for (int day = 0; day < days; ++day) {
    // A new object stands for a new day here; the clock isn't moved.
    DailyCards cards;
    std::set<std::string> kinds;
    const auto note = [&](const std::string& prize) {
      const std::string kind = Utilities::ParseRegular(prize).at(0).texture;
      // Gems and money are one kind, so a day that brought 50 money can't bring 2 gems as well.
      CHECK(kinds.insert(kind == "gem" ? "money" : kind).second);
      return prize;
    };
    // Just the first draw goes into the statistics, because later ones can't repeat a kind and so
    // have other chances.
    ++first[note(cards.Draw())];
    for (int i = 0; i < 2; ++i) note(cards.Draw());
    for (int i = 0; i < 2; ++i) note(cards.DrawLost());
  }
  CHECK(first["1 hammer"] * 100. / days == doctest::Approx(12).epsilon(0.2));
  CHECK(first["50 money"] * 100. / days == doctest::Approx(10.4).epsilon(0.2));
  CHECK(first["2 gem"] * 100. / days == doctest::Approx(5.6).epsilon(0.25));
}
