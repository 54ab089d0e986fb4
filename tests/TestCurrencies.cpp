/*
 * Checks how currencies and boosters are counted, paid, reported and shown. Purse gives the player
 * known amounts and collects the reports that managers send over the event bus as text. Counters
 * builds on it with panels on the screen, where the shown number follows the real one with a delay
 * while icons fly. Amounts change at once, so tests of the managers need no time, whereas tests of
 * counters let it pass with Frames(). Expected values follow from the starting amounts and the
 * earlier steps of the same test.
 */
#include "GameFixture.h"
#include "board/AmuletID.h"
#include "board/BoosterData.h"
#include "board/levels/LevelData.h"
#include "board/levels/LevelSpendingType.h"
#include "economy/boosters/AmuletsManager.h"
#include "economy/boosters/ItemCounter.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/Currency.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/GlobalPanelController.h"
#include "economy/currencies/PointsManager.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "engine/EnumNames.h"
#include "engine/Image.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/prestige/PrestigeManager.h"

namespace {

// Shared by the two handlers below, which are plain functions and have no object to write to.
// Purse empties it for each test.
std::string reports;
void OnFree(FreeCurrencyCustomData data) {
  reports += data.collection_type + ": " + data.currency_type + " +" + std::to_string(data.collection_amount) +
             " in level " + std::to_string(data.level) + "\n";
}
// Balance and spending are cut to whole numbers, so 300.5 coins are reported as 300.
void OnAction(GameActionCustomData data) {
  reports += data.action_type + ": " + data.currency_type + " " + std::to_string(static_cast<int>(data.balance)) +
             " +" + std::to_string(data.currency_earn) + " -" + std::to_string(static_cast<int>(data.currency_spent)) +
             " in level " + std::to_string(data.level) + "\n";
}

// A signed-in player with 300.5 coins, 59 gems, 25 points and 10 coupons.
struct Purse : Game {
  // Init() comes first, since the start works on the same save and the amounts set here have to
  // stand afterwards. Reports are emptied and subscribed to last, so the setup leaves no trace in
  // them.
  Purse() {
    Core::Instance()->Init();
    // Reports are sent only for a player with an id; an empty one silences them.
    outside->userId = [] { return "me"; };
    player.totalCoins = 300.5;
    player.totalGems = 59;
    player.totalPoints = 25;
    player.totalSeasonalCurrency = 10;
    reports.clear();
    EventBus::Instance().Subscribe<&OnFree>(EventBusType::FREE_CURRENCY_EVENT);
    EventBus::Instance().Subscribe<&OnAction>(EventBusType::GAME_ACTION_EVENT);
  }
  // Hands over the text and empties it, so the next check sees only what was reported since.
  std::string Reports() { return std::exchange(reports, ""); }

  // These two references are bound before the constructor's body runs, and so before Init(). They
  // rely on Init() filling the same objects rather than replacing them.
  Core& core = *Core::Instance();
  PrivateData& player = SaveManager::privateData();
};

// Counters of coins, as screens have them.
struct Counters : Purse {
  GlobalPanelController* Make() const { return MakeBelow(core.overlayCanvas); }
  static GlobalPanelController* MakeBelow(SceneObject* parent) {
    auto* panel = Templates::Make("AllScene/Coins Panel", parent)->Get<GlobalPanelController>();
    panel->object->name = "Counter";
    return panel;
  }
  static std::string Shown(const GlobalPanelController* panel) { return panel->text->text; }
  // Coins in the air.
  int Flying() const {
    // Icons that aren't in use stay in the pool as inactive children, so just the active ones
    // count.
    int count = 0;
    for (const SceneObject* icon : core.topLayerCanvasGO->Find("money Pool")->Children()) count += icon->IsActive();
    return count;
  }

  // Initialised after the Purse part is complete, when Init() has already made the manager.
  CoinsManager& coins = *core.coinsManager;
};

}  // namespace

TEST_CASE_FIXTURE(Purse, "each currency counts in its own way, and none sinks below zero") {
  struct Case {
    GlobalPanelBase& currency;
    double amount, afterAdding, afterTaking;
  };
  // Coins keep fractions, though 0.0005 is too little to count. The other currencies cut them off:
  // 2.9 gems add 2, giving 61, and taking 2.9 gives 59 again. Each row ends at the amount it began
  // with, so the rows don't influence one another.
  const Case cases[] = {
      {*core.coinsManager, 0.0005, 300.5, 300.5}, {*core.coinsManager, 0.25, 300.75, 300.5},
      {*core.coinsManager, 500, 800.5, 300.5},    {*core.gemsManager, 2.9, 61, 59},
      {*core.gemsManager, -0.5, 59, 59},          {*core.seasonalCurrencyManager, 3.7, 13, 10},
      {*core.pointsManager, 10, 35, 25},
  };
  for (const auto& [currency, amount, afterAdding, afterTaking] : cases) {
    CAPTURE(amount);
    currency.Add(amount);
    CHECK(currency.GetValue() == afterAdding);
    currency.Subtract(amount);
    CHECK(currency.GetValue() == afterTaking);
  }
  // Far more than an int can hold: the total stops at the largest int instead of wrapping round to
  // a negative number.
  core.gemsManager->Add(4e9);
  CHECK(core.gemsManager->GetValueText() == "2,147,483,647");
  core.coinsManager->Subtract(1000);
  CHECK(player.totalCoins == 0);

  // Reset because the last row above has already spent points.
  player.pointSpent = 0;
  core.pointsManager->Subtract(40);
  CHECK(player.totalPoints == 0);
  // Only what was really there counts as spent: 25 of the 40 asked for.
  CHECK(player.pointSpent == 25);
}

// What GlobalPanelBase.h lists. Prestige alone has no counter of this kind.
TEST_CASE_FIXTURE(Purse, "each currency is known by its type, as a reward and on the screen, and kept in the record") {
  std::string gain;
  outside->showGain = [&](const std::string& text, Vector2) { gain = text; };
  for (GlobalPanelBase* currency : core.object->GetAll<GlobalPanelBase>()) {
    CAPTURE(EnumName(currency->Type()));
    CHECK(GlobalPanelBase::Of(currency->Type()) == currency);
    const Currency& row = Currency::Of(currency->Type());
    CHECK(core.IconSprite(row.icon));
    // It has no counter to look up, so the remaining checks don't apply.
    if (currency == core.prestigeManager) continue;
    const SceneObject* counter = Templates::Find(row.panel);
    REQUIRE(counter);
    CHECK(counter->Get<GlobalPanelController>()->type == currency->Type());

    // Taking empties the collected changes, so the next Take() holds just what this Add() caused.
    RecordMirror::Take();
    const double before = currency->GetValue();
    currency->Add(7);
    CHECK(currency->GetValue() == before + 7);
    const RecordMirror::Changes changes = RecordMirror::Take();
    CHECK(changes.values.size() == 1);
    CHECK(changes.deed == RecordMirror::Deed::Small);

    // Such a currency can't be named in a reward text.
    if (currency->Kind() == RegularType::None) continue;
    const std::string name = Utilities::PascalCaseToSnakeCase(EnumName(currency->Kind()));
    Utilities::AddRegular(Utilities::ParseRegular("7 " + name), true);
    // 7 came from Add() and another 7 from the reward.
    CHECK(currency->GetValue() == before + 14);
    CHECK(gain == "+" + Utilities::GetIcon(row.icon) + "7");
  }
}

TEST_CASE_FIXTURE(Purse, "a price is paid whole or not at all, and short of gems the shop opens") {
  GemsManager& gems = *core.gemsManager;
  std::vector<std::pair<double, double>> heard;
  gems.ValueChanged.Add(&gems, [&](double now, double before) { heard.push_back({now, before}); });
  // One gem short: the payment is refused, nothing is taken and no listener is told.
  CHECK_FALSE(gems.TrySubtract(60, GemSpending::RefillLives));
  CHECK(player.totalGems == 59);
  gems.Add(1);
  CHECK(gems.TrySubtract(60, GemSpending::RefillLives));
  // Each pair is the new value and the old one: first 59 + 1, then the payment down to exactly 0.
  CHECK(heard == std::vector<std::pair<double, double>>{{60, 59}, {0, 60}});
  // A refused attempt doesn't count as spending, otherwise this would be 120.
  CHECK(LevelData::Instance()->GetLevelSpendingData(LevelSpendingType::Gem) == 60);

  CHECK_FALSE(core.coinsManager->TrySubtract(300.6));
  CHECK(core.coinsManager->TrySubtract(300.5));
  CHECK(player.totalCoins == 0);
}

TEST_CASE_FIXTURE(Purse, "reports tell where a currency came from and went to") {
  // The first text goes into the report of a free gain, the second into that of an action, so one
  // call yields two lines.
  core.coinsManager->Add(45, false, {}, "ads_level_complete", "level_complete_1");
  core.coinsManager->Subtract(500, false, "buy_decor");
  // The balance is the one before the change: 300.5 shown as 300, then 345.5 as 345. The last line
  // reports the 500 that were asked for, although fewer were there.
  CHECK(Reports() ==
        "ads_level_complete: Money +45 in level 0\n"
        "level_complete_1: Money 300 +45 -0 in level 0\n"
        "buy_decor: Money 345 +0 -500 in level 0\n");
  core.pointsManager->Add(5, false, {}, "gift", "won");
  core.pointsManager->Subtract(5, false, "redeem");
  core.seasonalCurrencyManager->Add(5, false, {}, "gift", "won");
  // Points report neither gain nor spending, and the seasonal currency doesn't report a gain.
  CHECK(Reports().empty());
  core.seasonalCurrencyManager->Subtract(5, false, "buy_seasonal_decor");
  // Spending it is reported, with the balance before: 10 + 5 = 15.
  CHECK(Reports() == "buy_seasonal_decor: SeasonalCurrency 15 +0 -5 in level 0\n");

  outside->userId = [] { return ""; };
  core.coinsManager->Add(45, false, {}, "ads_level_complete", "level_complete_1");
  CHECK(Reports().empty());
}

TEST_CASE_FIXTURE(Purse, "points also come and go over the event bus") {
  EventBus& bus = EventBus::Instance();
  bus.TriggerEvent(EventBusType::ADD_CURRENCY_POINTS, EventBusData::PointsManagerAddData{5});
  CHECK(player.totalPoints == 30);
  // Over the bus points are paid whole or not at all: 31 of 30 changes nothing, whereas a direct
  // Subtract() would take what is there.
  bus.TriggerEvent(EventBusType::SUBSTRACT_CURRENCY_POINTS, EventBusData::PointsManagerSubstractData{31});
  CHECK(player.totalPoints == 30);
  bus.TriggerEvent(EventBusType::SUBSTRACT_CURRENCY_POINTS, EventBusData::PointsManagerSubstractData{30});
  CHECK(player.totalPoints == 0);
}

TEST_CASE_FIXTURE(Counters, "coins fly to their counter, which then counts") {
  GlobalPanelController* panel = Make();
  // The number of icons is rounded up, 2.5 giving 3, and stops at 3 here even for 50. An amount as
  // small as 0.002 sends none.
  for (const auto& [amount, icons] : {std::pair(0.002, 0), {2, 2}, {2.5, 3}, {50, 3}}) {
    CAPTURE(amount);
    coins.Add(amount, true);
    CHECK(Flying() == icons);
    Frames(2);
    CHECK(Flying() == 0);
  }
  // 300.5 + 0.002 + 2 + 2.5 + 50 = 355.002, of which whole coins are shown.
  CHECK(Shown(panel) == "355");
  coins.Add(100, true);
  Frames(0.7f);
  // After 0.7 seconds the counter still waits for the icons, although the coins are already owned.
  CHECK(Shown(panel) == "355");
  Frames(1.2f);
  CHECK(Shown(panel) == "455");

  // Without the second argument the counter isn't told: 400.002 are left while it goes on showing
  // 455.
  coins.Subtract(55);
  Frames(2);
  CHECK(Shown(panel) == "455");
  coins.Subtract(100, true);
  Frames(2);
  // The next shown change catches up with the silent one: 455 - 55 - 100 = 300.
  CHECK(Shown(panel) == "300");
}

TEST_CASE_FIXTURE(Counters, "what was earned away from home arrives there, and can be spent before") {
  coins.Add(50);
  // Of 350.5 coins owned 50 are held back from the display, and 20 of those count as already seen.
  // So the new counter begins at 320.5.
  coins.KeepBack(50);
  coins.NoteArrived(20);  // on the screen of the won level
  GlobalPanelController* panel = Make();
  CHECK(Shown(panel) == "320");
  coins.LetArrive({});
  // The remaining 30 coins set out, here as 7 icons.
  CHECK(Flying() == 7);
  Frames(3);
  CHECK(Shown(panel) == "350");
  // Nothing is held back any more, so a second call does nothing.
  coins.LetArrive({});
  CHECK(Flying() == 0);

  coins.KeepBack(50);
  coins.Subtract(100, true);
  Frames(2);
  // 350.5 - 100 = 250.5. Spending also settles what was held back; otherwise the counter would
  // stop at 200.
  CHECK(Shown(panel) == "250");
}

TEST_CASE_FIXTURE(Counters, "coins that came on the screen of a won level don't come again at home") {
  SceneObject* screen = Templates::Make("Level/End", core.overlayCanvas);
  screen->FindBelow("Balance")->SetParent(core.overlayCanvas);
  Frames(0.1f);
  // Held back before the gain, so the shown value doesn't jump when the coins are added.
  coins.KeepBack(50);
  coins.Add(50);
  CHECK(coins.GetShownValue() == 300.5);
  Frames(2);
  // The flight to the balance of this screen counts as the arrival: nothing stays held back,
  // though LetArrive() wasn't called.
  CHECK(coins.GetShownValue() == 350.5);
}

TEST_CASE_FIXTURE(Counters, "a counter comes in for a change that nobody would see") {
  GlobalPanelController* panel = Make();
  WInfo* window = core.windowManager->ShowInfo({.title = "In the way"});
  Frames(0.5f);
  coins.Add(100, true);
  // With a window in front, a second counter is made for this change and becomes the current one.
  // It starts from the old amount.
  GlobalPanelController* visitor = coins.Panel();
  REQUIRE(visitor != panel);
  CHECK(Shown(visitor) == "300");
  Frames(1.9f);
  CHECK(Shown(visitor) == "400");
  // The visitor destroys itself later, which would leave the plain pointer dangling. A Ref turns
  // empty instead and can be tested.
  const Ref<GlobalPanelController> gone = visitor;
  Frames(2);
  CHECK_FALSE(gone);
  CHECK(coins.Panel() == panel);
  // The covered counter has followed as well, so it is right when the window goes.
  CHECK(Shown(panel) == "400");
  window->object->Destroy();
}

TEST_CASE_FIXTURE(Counters, "counters are bound, wait their turn and are fallen back on") {
  GlobalPanelController* home = Make();
  GlobalPanelController* shop = Make();
  // The counter made first stays bound; making a second one doesn't replace it.
  CHECK(coins.Panel() == home);

  coins.SetPanel(shop);
  // A plain SetPanel() only puts the counter in line. It takes over after the next shown change
  // has run its course.
  CHECK(coins.Panel() == home);
  coins.Add(100, true);
  Frames(2.5f);
  CHECK(coins.Panel() == shop);

  // Icons on their way to a counter that was replaced
  coins.Add(100, true);
  Frames(0.3f);
  // Here the replacement happens at once. The new counter shows the full 500.5 straight away
  // instead of waiting for icons that were meant for the other one.
  coins.SetPanel(home, true, true);
  CHECK(Shown(home) == "500");
  Frames(2);

  coins.Add(100, true);
  coins.SetPanelToNull();
  // Released during a flight, the counter stays until the coins have arrived; then the earlier
  // one, shop, is bound again.
  CHECK(coins.Panel() == home);
  Frames(2.5f);
  CHECK(coins.Panel() == shop);
  shop->object->Destroy();
  Frames(0.1f);
  // With true the binding ends at once. There is nothing to fall back on, as shop is destroyed and
  // home was released before.
  coins.SetPanelToNull(true);
  CHECK(coins.Panel() == nullptr);
}

TEST_CASE_FIXTURE(Purse, "boosters are owned by number, and reports know the kind of level") {
  AmuletsManager& boosters = *core.amuletsManager;
  // Three different level numbers, so a report shows which kind of level it was taken from: 30 for
  // ordinary, 4 for challenge, 2 for the weekly event.
  SaveManager::publicData().currentLevelPlayed = 30;
  player.currentChallengingLevel = 4;
  player.weeklyEventProgress = {.currentLevel = 2};
  CHECK(player.currentAmulet == std::vector{4, 4, 4, 4, 3, 3, 3});

  const int saw = static_cast<int>(AmuletID::Saw), drill = static_cast<int>(AmuletID::DoubleDrill);
  CHECK(boosters.IncreaseCurrentAmuletOwned(saw, 3) == 7);
  // A change without a reason text isn't reported.
  CHECK(Reports().empty());
  boosters.IncreaseCurrentAmuletOwned(drill, 1, "ads_reward_challenge_level");
  boosters.IncreaseCurrentAmuletOwned(drill, 1, "gift", "trade_Normal");
  boosters.DecreaseCurrentAmuletOwned(drill, "booster_activation_WeeklyEvent");
  // The wording of the reason decides which level is named. Balances are those before the change:
  // 3 + 1 = 4, then 5.
  CHECK(Reports() ==
        "ads_reward_challenge_level: DoubleDrill +1 in level 4\n"
        "gift: DoubleDrill +1 in level 30\n"
        "trade_Normal: DoubleDrill 4 +1 -0 in level 30\n"
        "booster_activation_WeeklyEvent: DoubleDrill 5 +0 -1 in level 2\n");
  CHECK(boosters.GetCurrentAmuletOwned(drill) == 4);

  int changes = 0;
  // The manager serves merely as the owner that the listener is tied to.
  ItemCounter::itemsChanged->Add(core.gemsManager.Get(), [&] { ++changes; });
  Utilities::AddRegular(Utilities::ParseRegular("2 saw"), false);
  CHECK(boosters.GetCurrentAmuletOwned(saw) == 9);
  // A reward of two boosters is one change, so listeners are told once.
  CHECK(changes == 1);
  // Seven boosters have the numbers 0 to 6, so 7 is the first one out of range.
  CHECK_THROWS(boosters.IncreaseCurrentAmuletOwned(7, 1));

  CHECK(boosters.GetName(saw) == "Saw");
  // The name is found in snake case too and whatever its capitals; an unknown name gives a null
  // pointer, so check the result before using it.
  CHECK(BoosterData::Find("DOUBLE_drill")->Idx == drill);
  CHECK(BoosterData::Find("paint") == nullptr);
}
