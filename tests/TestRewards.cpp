/*
 * Follows rewards from their text to the player's record. Text is parsed into RegularData,
 * alternatives are drawn by chance, and AddRegular or SubtractRegular changes the record, directly
 * or through managers once these exist. NewPlayer resets the state shared by the process and
 * catches what is shown; free functions collect what is reported on the event bus. The remaining
 * tests cover saving, names and the places of rewards in the cloud.
 */
#include <set>

#include "Folder.h"
#include "LogLines.h"
#include "Testing.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/lives/LifeManager.h"
#include "engine/Random.h"
#include "engine/World.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/RewardChance.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"

namespace {

std::vector<RegularData> Parse(const std::string& text) { return Utilities::ParseRegular(text); }

// A new player on the noon of a day, who is signed in.
struct NewPlayer {
  // The random numbers start from a fixed seed, so the draws are the same on each run. The clock
  // is fixed too, which lets end times be compared exactly.
  NewPlayer() {
    RunStateBase::ResetAll();
    Random::Seed(1);
    Files::SetData(folder.path);
    SaveManager::Init({});
    outside->now = [] { return DateTime(2026, 3, 1, 12); };
    outside->userId = [] { return "me"; };
    outside->showGain = [this](const std::string& text, Vector2) { shown = text; };
  }

  const Folder folder;
  // Bound before the constructor's body resets and starts the save record, so both have to fill
  // this same record and not put another in its place.
  PrivateData& player = SaveManager::privateData();
  std::string shown;
};

// Stands outside the fixture because the handlers are given to Subscribe as template arguments and
// so can't capture anything.
std::string reports;
// The balance in a report is the one before the grant: 100 coins for a player with 55 are reported
// as 100 of 55.
void OnFree(FreeCurrencyCustomData data) {
  reports += data.collection_type + " " + data.currency_type + " " + std::to_string(data.collection_amount) + " of " +
             std::to_string(static_cast<int>(data.balance)) + "\n";
}
void OnAction(GameActionCustomData data) {
  reports += data.action_type + " " + data.currency_type + " " + std::to_string(data.currency_earn) + "\n";
}

}  // namespace

TEST_CASE_FIXTURE(NewPlayer, "reward texts") {
  struct Case {
    const char* text;
    RegularData reward;
  };
  // Amounts of time are in minutes for the boosters, so 120 is shown as 2h, and in days for daily
  // rewards. For free decor the number behind the colon counts, not the one in front: 1
  // free_decor:4 gives 4. A name without a number means one. The name of a daily reward is the
  // second word of its quoted text, which is why two rewards in it give Gem,5.
  const Case cases[] = {
      {"12345 Money", {RegularType::Money, 12345, "12,345", "Money", "money"}},
      {"1 lives", {RegularType::Lives, 1, "1", "Life", "lives"}},
      {"2 lives", {RegularType::Lives, 2, "2", "Lives", "lives"}},
      {"3 double_drill", {RegularType::Amulet, 3, "3", "Double_Drill", "double_drill", 4}},
      {"120 infinite_bomb", {RegularType::InfiniteBomb, 120, "2h", "Infinite_Bomb", "infinite_bomb"}},
      {"2 event_bypass", {RegularType::EventBypass, 2, "2", "Event_Bypass", "event_bypass_icon"}},
      {"3 daily_reward '20 gem'", {RegularType::DailyReward, 3, "3d 0h", "Gem", "gem", 0, "20 gem"}},
      {"3 daily_reward '20 gem,5 money'",
       {RegularType::DailyReward, 3, "3d 0h", "Gem,5", "gem,5", 0, "20 gem,5 money"}},
      {"5 coupon", {RegularType::SeasonalCurrency, 5, "5", "Seasonal_Coupon", "seasonal_coupon"}},
      {"free_decor_tier_1:2", {RegularType::FreeDecor, 2, "2", "free_decor_tier_1:2", "furniture"}},
      {"1 free_decor:4", {RegularType::FreeDecor, 4, "4", "1 free_decor:4", "furniture"}},
      {"gem", {RegularType::Gem, 1, "1", "Gem", "gem"}},
  };
  for (const Case& one : cases) {
    CAPTURE(one.text);
    const std::vector<RegularData> read = Parse(one.text);
    REQUIRE(read.size() == 1);
    CHECK(read[0].type == one.reward.type);
    CHECK(read[0].amount == one.reward.amount);
    CHECK(read[0].amountString == one.reward.amountString);
    CHECK(read[0].name == one.reward.name);
    CHECK(read[0].texture == one.reward.texture);
    CHECK(read[0].idx == one.reward.idx);
    CHECK(read[0].additionalData == one.reward.additionalData);
  }
  CHECK(Utilities::ParseRegular("money + 5", ParseRegularFormat::NormalWithAmountPlus)[0].amount == 5);
  // This kind gives no reward and no error, whereas an unknown name throws.
  CHECK(Parse("5 decor").empty());

  CHECK_THROWS_WITH(Parse("10 Paintroller"), "Reward Not Found!\nReward Text: 10 paintroller");
  // Spaces at either end, an amount beyond the range of an int and a missing part are errors, as
  // is a separator with nothing around it.
  for (const char* text :
       {"", "x money", " 5 money", "5 money ", "99999999999 gem", "3 daily_reward", "free_decor", "|"})
    CHECK_THROWS_MESSAGE(Parse(text), text);
}

TEST_CASE_FIXTURE(NewPlayer, "reward lists add up and alternatives are drawn") {
  // Rewards of one kind are added up at the place of the first. The coins come to 50 + 20 = 70;
  // the gems would come to 4000000000 and stop at the largest int.
  const std::vector<RegularData> sum = Parse("50 money|2000000000 gem|20 money|2000000000 gem");
  REQUIRE(sum.size() == 2);
  CHECK(sum[0].amountString == "70");
  CHECK(sum[1].amount == 2147483647);

  const LogLines log;
  std::set<int> kinds, amounts, boosters;
  for (int i = 0; i < 200; ++i) {
    // A comma parts alternatives, of which one is drawn, and a bar parts rewards that are all
    // given. Hence two rewards come out, the first of either kind.
    const auto rewards = Parse("120 infinite_life,60 infinite_drill|2 booster");
    REQUIRE(rewards.size() == 2);
    kinds.insert(static_cast<int>(rewards[0].type));
    boosters.insert(rewards[1].idx);
    amounts.insert(Parse("5-7 money,5-7 money")[0].amount);
  }
  CHECK(kinds.size() == 2);
  CHECK(boosters.size() == 7);
  // A range includes both of its ends. In 200 draws each of the three amounts has to turn up.
  CHECK(amounts == std::set{5, 6, 7});
  CHECK(log.Tell("RewardChancePair has invalid chances, adding default value!"));

  // Boosters of one draw differ, as long as there are others.
  std::vector<RewardChance::PairList> pairs(8, {{"booster"}, {1}});
  boosters.clear();
  for (const RegularData& reward : RewardChance::GenerateRewards(pairs)) boosters.insert(reward.idx);
  CHECK(boosters.size() == 7);

  // 11 of 40 for a chance of 1 to 3.
  int first = 0;
  std::vector<RewardChance::PairList> uneven{{{"money", "gem"}, {1, 3}}};
  // The tolerance is about 330 either way. A plain quarter of the draws would be 10000 and would
  // fail.
  for (int i = 0; i < 40000; ++i) first += RewardChance::GenerateRewards(uneven)[0].type == RegularType::Money;
  CHECK(first == doctest::Approx(11000).epsilon(0.03));
}

TEST_CASE_FIXTURE(NewPlayer, "granting changes the record, tells the player and reports") {
  reports.clear();
  EventBus::Instance().Subscribe<OnFree>(EventBusType::FREE_CURRENCY_EVENT);
  EventBus::Instance().Subscribe<OnAction>(EventBusType::GAME_ACTION_EVENT);

  const DateTime now = outside->now();
  player.infiniteBombEndDate = now.AddMinutes(30);
  player.lives = 4;
  const auto rewards =
      Parse("100 money|5 gem|2 hammer|3 lives|60 infinite_bomb|60 infinite_life|2 no_ads|3 event_bypass");
  // The 0 marks the first reward, the coins: they are reported as the ads reward and once more as
  // a trade. The gems behind them carry the ordinary name of the wheel.
  Utilities::AddRegular(rewards, true, {}, {"fortune_wheel_ads_reward", {0}, "trade", 2.5});
  CHECK(player.totalCoins == 155);
  CHECK(player.totalGems == 5);
  CHECK(player.currentAmulet[0] == 6);
  // Four hearts and three more stop at the limit of 5.
  CHECK(player.lives == 5);
  // Minutes are added to a time that is still running: 30 + 60. Where none runs, as for the
  // endless hearts, they count from now.
  CHECK(player.infiniteBombEndDate == now.AddMinutes(90));
  CHECK(player.infiniteLife == now.AddMinutes(60));
  CHECK(player.temporaryNoAdsEndDate == now.AddDays(2));
  CHECK(player.pendingBypass == 3);
  CHECK(shown.starts_with("+<sprite name=\"money\">100\n+<sprite name=\"gem\">5\n"));
  CHECK(shown.find(">1h\n") != std::string::npos);
  CHECK(reports.starts_with(
      "fortune_wheel_ads_reward Money 100 of 55\ntrade Money 100\nfortune_wheel_reward Gem 5 of 0\n"));
  CHECK(reports.find("fortune_wheel_reward Amulet_Hammer 2 of 4") != std::string::npos);
  // A reward that lasts for a time has no balance to report and gives -1.
  CHECK(reports.find("InfiniteBomb_Minutes 60 of -1") != std::string::npos);

  shown.clear();
  outside->userId = [] { return ""; };
  reports.clear();
  Utilities::AddRegular(Parse("1 money")[0], false, "gift");
  // Asked to be shown, a daily reward still shows nothing.
  Utilities::AddRegular(Parse("1 daily_reward '1 gem'")[0], true);
  CHECK(player.totalCoins == 156);
  CHECK(shown + reports == "");

  // From 156 coins 6 are taken. Three hammers cost just one, and the hearts stay as they are.
  Utilities::SubtractRegular(Parse("6 money|3 hammer|1 lives"), "trade");
  CHECK(player.totalCoins == 150);
  CHECK(player.currentAmulet[0] == 5);  // one at a time
  CHECK(player.lives == 5);
  // For endless hearts the answer is the minutes left, for the time without ads it is -1.
  CHECK(Utilities::GetRegularOwned(Parse("infinite_life")[0]) == 60);
  CHECK(Utilities::GetRegularOwned(Parse("no_ads")[0]) == -1);
}

TEST_CASE_FIXTURE(NewPlayer, "what a reward lets last for a time is saved") {
  Utilities::AddRegular(Parse("60 infinite_drill|60 infinite_bomb|60 infinite_battery|2 no_ads"), false);
  // Writes out what is pending, so that LoadGame reads the record from the disk and not from
  // memory.
  SaveManager::Finish();
  const std::optional<PlayerData> stored = SaveManager::LoadGame();
  REQUIRE(stored);
  CHECK(stored->privateData.infiniteBatteryEndDate == player.infiniteBatteryEndDate);
  CHECK(stored->privateData.temporaryNoAdsEndDate == player.temporaryNoAdsEndDate);
}

TEST_CASE_FIXTURE(NewPlayer, "once there are managers, rewards go through them") {
  auto* coins = SceneObject::Make("coins")->Add<CoinsManager>();
  std::vector<double> heard;
  // Notes the value at each change. From 55 coins, 45 more make 100 and 20 less make 80, with one
  // message for each step.
  coins->OnValueUpdated.Add(coins, [&] { heard.push_back(coins->GetValue()); });
  Utilities::AddRegular(Parse("45 money"), false);
  Utilities::SubtractRegular(Parse("20 money"), "trade");
  CHECK(heard == std::vector<double>{100, 80});
  CHECK(player.totalCoins == 80);

  SceneObject::Make("gems")->Add<GemsManager>();
  // The second grant would pass the largest int, so the sum has to stop there also when it goes
  // through the manager.
  for (int i = 0; i < 2; ++i) Utilities::AddRegular(Parse("2000000000 gem"), false);
  CHECK(player.totalGems == 2147483647);

  int changes = 0;
  LifeManager::Instance().LivesAdded.Add(coins, [&](int, int) { ++changes; });
  LifeManager::Instance().TimeUpdated.Add(coins, [&](double) { ++changes; });
  player.lives = 2;
  // Added to two hearts this amount would overflow an int; the result is the limit of 5. One
  // change comes from the hearts and one from the time.
  Utilities::AddRegular(Parse("2147483647 lives|30 infinite_life"), false);
  CHECK(player.lives == 5);
  CHECK(changes == 2);
  // Takes the managers away again, or rewards in later tests would go through them.
  World::Clear(true);
}

TEST_CASE_FIXTURE(NewPlayer, "rewards by name and by place in the cloud") {
  CHECK(Utilities::RegularDataToDictionary(Parse("5 money|2 saw")).at("Saw") == 2);
  // The pair is put together by hand, because the parser would add the two up and no name would
  // come twice.
  CHECK_THROWS(Utilities::RegularDataToDictionary(std::vector{Parse("gem")[0], Parse("gem")[0]}));
  CHECK(Utilities::GetBackendDbPathList(Parse("5 money|2 saw|1 lives|1 no_ads")) ==
        std::vector<std::string>{"users/$uid/private/e", "users/$uid/private/y/1", "users/$uid/private/af",
                                 "users/$uid/private/ag"});
}
