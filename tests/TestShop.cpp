/*
 * Drives purchases, late store messages and daily rewards through a running game and then compares
 * the player's private data. The fixture starts the core and makes a card; its Buy opens a test
 * dialog for that card, and the dialog's answer leads to an entry in purchasedIAPs, a debt in
 * unconsumedIAP and, once that is given, the gems. Again restarts the game, so what is checked
 * after it has come through the save or the store. Cases about time or failed saving replace the
 * functions in outside.
 */
#include <set>
#include <utility>

#include "GameFixture.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/ShopRules.h"
#include "economy/shop/StoreService.h"
#include "economy/shop/TestPurchaseDialog.h"
#include "engine/Files.h"
#include "engine/Setup.h"
#include "events/daily/DailyReward.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/ReportLog.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

namespace {

// A player at home, and a card that sells.
struct Fixture : Game {
  Fixture() { Start(); }
  void Start() {
    Core::Instance()->Init();
    Frames(0.1f);
    card = SceneObject::Make("Card")->Add<Card>();
  }
  // bought isn't cleared here, so it still holds the purchases from before the restart.
  void Again() {
    Restart();
    Start();
  }

  class Card final : public Component, public IBlockClick {};
  static PrivateData& Player() { return SaveManager::privateData(); }
  // Looked up anew at each call. Null means that no dialog is open, which is how a case sees that
  // no purchase has begun.
  static TestPurchaseDialog* Dialog() {
    const auto dialogs = World::FindAll<TestPurchaseDialog>();
    return dialogs.empty() ? nullptr : dialogs.front();
  }

  // The callback appends the id and a space, so bought is a log of successful purchases in their
  // order. It stays empty when one is cancelled or declined.
  void Buy(const std::string& id) {
    Purchases().BuyIAP(id, card.Get(), {card.Get(), [this](const ShopDataRow& row) { bought += row.Id + " "; }});
  }

  Ref<Card> card;
  std::string bought;
};

}  // namespace

TEST_CASE("everything in the shop can be given, and has a picture") {
  // A row added to the data needs this number raised; one added at the end also changes the id
  // checked below.
  CHECK(ShopData::Rows().size() == 61);
  std::set<std::string> ids;
  for (const ShopDataRow& row : ShopData::Rows()) {
    CAPTURE(row.Id);
    // insert tells in second whether the id was new, so a duplicate fails here.
    CHECK(ids.insert(row.Id).second);
    CHECK(row.Price > 0);
    for (const std::string& item : row.Items) CHECK(!Utilities::ParseRegular(item).empty());
    // Both references may be empty, but an id that is given must exist. The inner parentheses are
    // needed because doctest can't take apart an expression with || in it.
    CHECK((row.ValueReference.empty() || ShopData::Find(row.ValueReference)));
    CHECK((row.CashbackFrom.empty() || ShopData::Find(row.CashbackFrom)));
  }
  CHECK(ShopData::Rows().back().Id == "decor_room_bundle");
  // The quotes keep the comma inside one item, so this is a list of one text and not of two.
  CHECK(ShopData::Find("daily_life_and_gem_1")->Items ==
        std::vector<std::string>{"30 daily_reward '30 gem,30 infinite_life'"});
  CHECK(ShopData::Find("no such thing") == nullptr);
}

TEST_CASE_FIXTURE(Fixture, "a paid purchase is recorded, and given once") {
  Buy("s_gems");
  REQUIRE(Dialog());
  CHECK(card->isBlockClick);
  Dialog()->Buy();
  // No frame has passed since the first tap, so the dialog is still found. The second tap must not
  // count: bought holds the id once.
  Dialog()->Buy();
  CHECK(bought == "s_gems ");
  CHECK_FALSE(card->isBlockClick);
  CHECK(Player().purchasedIAPs.size() == 1);
  CHECK(Player().unconsumedIAP == std::vector<std::string>{"s_gems"});
  CHECK(Player().moneySpent == doctest::Approx(4.99));
  CHECK(Player().daysPlayedFirstPurchase == 1);
  CHECK(Player().totalPoints == 40 + 15);
  CHECK(ReportLog::Count("attribution", "purchase 498") == 1);

  // So far the purchase is only recorded and owed. The first GivePurchase pays 160 gems and takes
  // the id off unconsumedIAP; the second pays nothing, so the gain is 160 and not 320.
  const int gems = Player().totalGems;
  for (int tap = 0; tap < 2; ++tap) Purchases().GivePurchase(*ShopData::Find("s_gems"));
  CHECK(Player().totalGems == gems + 160);
  CHECK(Player().unconsumedIAP.empty());
  // The start must neither pay again, nor record the purchase or count its points a second time.
  Again();
  CHECK(Player().totalGems == gems + 160);
  CHECK(Player().purchasedIAPs.size() == 1);
  CHECK(Player().totalPoints == 40 + 15);
}

TEST_CASE_FIXTURE(Fixture, "a purchase that comes to nothing says why and changes nothing") {
  // doctest runs the case once for each subcase with a new fixture, so the checks at the end hold
  // for both ways out.
  SUBCASE("cancelled") {
    Buy("s_gems");
    Dialog()->Cancel();
  }
  SUBCASE("declined") {
    Buy("s_gems");
    Dialog()->Fail();
  }
  CHECK_FALSE(card->isBlockClick);
  CHECK(bought.empty());
  CHECK(Player().purchasedIAPs.empty());
  CHECK(Windows().IsWindowCurrentlyActive("WInfo"));
}

TEST_CASE_FIXTURE(Fixture, "an older purchase that arrives late doesn't reach another buyer") {
  Buy("s_gems");
  Dialog()->Cancel();
  // Dialog takes the first one it finds, so the cancelled dialog needs time to go before the next
  // purchase opens its own.
  Frames(0.1f);
  Buy("treasure_chest_1");
  // The store names another id than the one being bought. That one becomes a debt, while the
  // callback and the lock on the card go on waiting for treasure_chest_1.
  StoreService::Instance()->purchased({"xs_gems_2", "late", DateTime(2026, 1, 1)});
  CHECK(bought.empty());
  CHECK(card->isBlockClick);
  CHECK(Player().unconsumedIAP == std::vector<std::string>{"xs_gems_2"});
  Dialog()->Buy();
  CHECK(bought == "treasure_chest_1 ");
}

TEST_CASE_FIXTURE(Fixture, "what was paid when the game ended suddenly is given at the next visit") {
  // The store was paid, but the game never heard of it.
  const std::string order = R"([{"productId":"s_gems","orderId":"1","time":"2026-01-01T10:00:00.1234567Z"}])";
  Files::Write(Files::Data() + "/store.json", order);
  Again();
  CHECK(Player().purchasedIAPs.empty());  // another record may still take this one's place
  // Owed names the purchase although purchasedIAPs is still empty, so it doesn't depend on that
  // record.
  CHECK(Purchases().Owed() == std::vector<std::string>{"s_gems"});
  CHECK(Player().totalPoints == 40 + 15);

  // Recorded, but not yet confirmed: it comes again and is only confirmed.
  Files::Write(Files::Data() + "/store.json", order);
  Again();
  CHECK(Purchases().Owed().size() == 1);
  CHECK(Player().totalPoints == 40 + 15);

  Purchases().HandleFailedPurchase("s_gems", 1);
  // Read after the call above, because the gems don't come with it: they are there once the active
  // window is closed and some frames have run.
  const int gems = Player().totalGems;
  Windows().CloseActiveWindow();
  Frames(0.5f);
  CHECK(Player().totalGems == gems + 160);
  CHECK(Player().unconsumedIAP.empty());
  CHECK(Player().totalPoints == 40 + 15);
}

TEST_CASE_FIXTURE(Fixture, "what is paid while nothing can be saved isn't lost when the game ends") {
  // The record can't reach the disk, so after the restart the debt can only come from the store.
  // That needs a purchase to stay unconfirmed as long as it isn't saved.
  outside->canSave = [] { return false; };
  Buy("s_gems");
  Dialog()->Buy();
  Again();
  CHECK(Player().purchasedIAPs.empty());
  CHECK(Purchases().Owed() == std::vector<std::string>{"s_gems"});
}

TEST_CASE_FIXTURE(Fixture, "what one player paid isn't given to the next one, though the store tells of it again") {
  const auto canSave = std::exchange(outside->canSave, [] { return false; });  // so nothing is confirmed
  Buy("s_gems");
  Dialog()->Buy();
  CHECK(Purchases().Owed() == std::vector<std::string>{"s_gems"});
  // Saving must work again before SaveGame below, or the emptied player wouldn't be what the next
  // start loads.
  outside->canSave = canSave;
  PlayerData& player = SaveManager::playerData();
  player.privateData = {};
  player.publicData = {};
  SaveManager::SaveGame();
  Again();
  CHECK(Purchases().Owed().empty());
  CHECK(Player().purchasedIAPs.empty());
}

TEST_CASE_FIXTURE(Fixture, "a monthly pass that comes late gives its gems, and points as a member has them") {
  Player().purchasedIAPs.push_back({"s_gems", DateTime(2026, 1, 1)});
  Player().pointSpent = 20;
  CHECK(Purchases().GetPoints(*ShopData::Find("monthly_pass")) == 100);  // what the card promises
  StoreService::Instance()->purchased({"monthly_pass", "late", outside->now()});
  Purchases().HandleFailedPurchase("monthly_pass", 1);
  Windows().CloseActiveWindow();
  Frames(0.5f);
  CHECK(Windows().IsWindowCurrentlyActive("WBonus"));
  CHECK(Player().dailyRewards.at("monthly_pass").count == 30);
  // The 100 is what GetPoints promised before the pass was owned, and the 20 is pointSpent, which
  // is taken off: 190 - 20 = 170.
  CHECK(Player().totalPoints == 40 + 50 + 100 - 20);
  CHECK_FALSE(Player().noAdsStatus);
}

TEST_CASE_FIXTURE(Fixture, "without its store the game shows prices and sells nothing") {
  CHECK(Purchases().GetProductLocalizedPrice("xs_gems_2") == "$1.99");
  // The argument is read during the start, so it is set before the restart. It is set back right
  // after, which doesn't open the store in this run but keeps later cases from inheriting it.
  Setup::TakeArgument("store.open=off");
  Again();
  Setup::TakeArgument("store.open=on");
  CHECK(Purchases().GetProductLocalizedPrice("xs_gems_2") == "$1.99");
  Buy("xs_gems_2");
  CHECK_FALSE(Dialog());
  CHECK_FALSE(card->isBlockClick);
}

TEST_CASE_FIXTURE(Fixture, "the shop lists what can be bought now") {
  // Ids are joined in the order of the table, so the expected texts fix the order as well as the
  // choice.
  const auto listed = [](std::string_view part) {
    std::string ids;
    for (const ShopDataRow& row : ShopData::Rows())
      if (row.Has(part) && ShopRules::IsShown(row)) ids += row.Id + " ";
    return ids;
  };
  CHECK(listed("_gems") == "xs_gems_2 s_gems m_gems_2 l_gems_2 xl_gems_2 xxl_gems_2 ");
  CHECK(listed("bundle") == "xs_bundle s_bundle m_bundle l_bundle xl_bundle ");
  CHECK(listed("coupon_pack").empty());
  CHECK(listed("treasure_chest").empty());

  DateTime now(2019, 12, 1);
  // The function refers to the local variable, so changing now moves the game's clock from here
  // on.
  outside->now = [&] { return now; };
  CHECK(listed("life_booster") == "life_booster_bundle_1 life_booster_bundle_2 life_booster_bundle_3 ");
  CHECK(ShopRules::TimeLeft(*ShopData::Find("life_booster_bundle_1")) ==
        doctest::Approx((DateTime(2019, 12, 24, 16, 59, 59) - now)));

  // Negative means that there is no end to wait for. The boosters listed above do end on 24
  // December, but that doesn't count here.
  CHECK(ShopRules::NextEnd() < 0);
  Player().luckyDeal1EndDate = now.AddHours(12);
  CHECK(listed("100_level") == "100_level_bundle ");
  CHECK(ShopRules::NextEnd() == doctest::Approx(12 * 3600));
  Player().purchasedIAPs.push_back({"100_level_bundle", now});
  CHECK(listed("100_level").empty());
  CHECK(ShopRules::NextEnd() < 0);
  // Without the purchase it is the time alone that ends the offer: 13 hours have passed and it had
  // 12.
  Player().purchasedIAPs.clear();
  now = now.AddHours(13);
  CHECK(ShopRules::NextEnd() < 0);
}

TEST_CASE_FIXTURE(Fixture, "a daily reward of endless hearts tells how long they last") {
  const DailyRewardItem hearts{.id = "daily_life", .count = 7, .max = 7, .reward = {"15 infinite_life"}};
  CHECK(DailyReward::GetDailyRewardString(hearts) == "15m <sprite name=\"infinite_life\">");
  // Seven days are left at 15 minutes each: 105 minutes, or 1h 45m.
  CHECK(DailyReward::GetRewardLeftString(hearts) == "1h 45m <sprite name=\"infinite_life\">");
}

TEST_CASE_FIXTURE(Fixture, "a daily reward pays each day that passed, once, and goes with its last") {
  DateTime now(2026, 3, 1, 12);
  outside->now = [&] { return now; };
  const auto buy = [] {
    EventBus::Instance().TriggerEvent(EventBusType::PURCHASE_DAILY_REWARD_ITEM,
                                      EventBusData::DailyRewardData{"daily_gem", "daily_gem", 7, "20 gem"});
  };
  buy();
  SaveManager::publicData().currentLevelPlayed = 1;
  // daysLater counts from the row before, gems is what this claim pays, and left is the number of
  // days still to come.
  struct Case {
    double daysLater;
    int gems;
    int left;
  };
  int gems = 0;
  // The start is noon on 1 March. 0.4 days later it is 21:36 on the same day, so nothing is due.
  // Three days on pay 3 * 20 = 60 and leave 3. Turning the clock back two days pays nothing, and
  // the last jump passes many days but pays just the 3 that are left.
  for (const Case& one : {Case{0, 20, 6}, {0, 0, 6}, {0.4, 0, 6}, {3, 60, 3}, {-2, 0, 3}, {30, 60, 0}}) {
    CAPTURE(one.daysLater);
    now = now.AddDays(one.daysLater);
    CHECK(DailyReward::AnyRewardToClaim() == (one.gems > 0));
    std::string shown;
    outside->showGain = [&](const std::string& text, Vector2) { shown = text; };
    DailyReward::ClaimAllDailyReward();
    CHECK(shown == (one.gems > 0 ? "+" + Utilities::GetIcon("gem") + std::to_string(one.gems) : ""));
    gems += one.gems;
    CHECK(Player().totalGems == gems);
    // A reward that is used up is removed from the map, so a missing entry counts as 0 left.
    CHECK((Player().dailyRewards.contains("daily_gem") ? Player().dailyRewards.at("daily_gem").count : 0) == one.left);
    Again();  // a claim outlives a sudden end
    outside->now = [&] { return now; };
  }
  CHECK(Player().dailyRewards.empty());
}
