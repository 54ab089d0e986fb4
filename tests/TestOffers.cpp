/*
 * Turns the clock and the player's level and checks when the offers appear, how long they last and
 * what a purchase leaves behind. Home starts the game at a fixed time; Pass() with hours moves the
 * clock, Again() restarts the game at the same moment, and Buy() records a purchase and gives it.
 * The offers keep their state in the save data, which the tests also read and set directly to
 * bring about rare situations.
 */
#include <set>

#include "GameFixture.h"
#include "economy/currencies/GemsManager.h"
#include "economy/offers/BoosterShopData.h"
#include "economy/offers/BoosterShopManager.h"
#include "economy/offers/CashbackOffer.h"
#include "economy/offers/IAPChest.h"
#include "economy/offers/MonthlyPassOffer.h"
#include "economy/offers/SpecialOfferManager.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/ShopRules.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Outside.h"
#include "foundation/Periods.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"

namespace {

const DateTime start(2026, 3, 1, 12);  // a Sunday

// A player at home, whose clock can be turned.
struct Home : Game {
  Home() { Start(start); }
  void Start(DateTime now) {
    Clock::SetUtcNow(now);
    Core::Instance()->Init();
    // Both clocks are one here, so turning Clock also turns outside->now. The server time's state
    // is read at each call, so a test can switch isTimeKnown at will.
    outside->now = Clock::UtcNow;
    outside->isServerTimeKnown = [this] { return isTimeKnown; };
    Frames(0.1f);
  }
  void Again() {
    // Read before Restart() and handed to Start(), so that a restart costs no time.
    const DateTime now = Clock::UtcNow();
    Restart();
    Start(now);
  }
  static void Pass(double hours) { Clock::SetUtcNow(Clock::UtcNow().AddHours(hours)); }
  static void Reach(int level) { SaveManager::publicData().currentLevelPlayed = level; }

  // It ends early on the next day.
  static void BeginSeason() {
    Season().AssignSeasonData(
        R"({"startDate": "2026-03-01T00:00:00Z", "endDate": "2026-03-02T06:00:00Z", "minVersionGooglePlay": "1.0"})");
  }
  // Pays and takes what was paid for.
  static void Buy(const char* id) {
    // Both lists are filled before GivePurchase(), as for a purchase that was paid but not given
    // yet.
    Player().purchasedIAPs.push_back({id, outside->now()});
    Player().unconsumedIAP.push_back(id);
    Purchases().GivePurchase(*ShopData::Find(id));
  }

  static PrivateData& Player() { return SaveManager::privateData(); }
  static MonthlyPassOffer& Pass() { return MonthlyPassOffer::Instance(); }
  static IAPChest& Chest() { return IAPChest::Instance(); }

  bool isTimeKnown = true;
};

}  // namespace

TEST_CASE_FIXTURE(Home, "the starter pack runs, rests and comes back until it was bought") {
  const ShopDataRow& pack = *ShopData::Find("starter_pack");
  Reach(19);
  CHECK_FALSE(SpecialOffers().ActivateAvailableOfferForButtonID());
  Reach(20);
  CHECK(SpecialOffers().ActivateAvailableOfferForButtonID());
  CHECK(SpecialOffers().currentActiveOffer == &pack);
  CHECK(std::round(SpecialOffers().GetOfferTimeLeft(pack) / 3600) == 24);

  struct Step {
    double hours;
    bool isActive;
  };
  // Hours count from the step before: 23, 25, 47, 49, 72 and 74 after the start. The pack runs for
  // 24 hours, is still resting at 47, is back by 49 and is over again at 74.
  for (const Step& step : {Step{23, true}, {2, false}, {22, false}, {2, true}, {23, true}, {2, false}}) {
    Pass(step.hours);
    CHECK(SpecialOffers().IsAnyOfferActiveForButtonID({}) == step.isActive);
  }
  Pass(24);
  CHECK(SpecialOffers().ShouldShow());
  Buy("starter_pack");
  CHECK(Player().totalGems == 60);
  CHECK(Player().specialOffers.at(0).boughtCount == 1);
  CHECK(SpecialOffers().currentActiveOffer == nullptr);
  Again();
  CHECK_FALSE(SpecialOffers().ActivateAvailableOfferForButtonID());
  Pass(100);
  CHECK_FALSE(SpecialOffers().ActivateAvailableOfferForButtonID());
}

TEST_CASE_FIXTURE(Home, "the monthly pass is sold alone, and again when it has run out") {
  Reach(30);
  Pass().CheckForOfferToActivate();
  CHECK(Pass().IsActive());
  // While the pass is on sale no special offer may start, nor leave an entry in the save data.
  CHECK_FALSE(SpecialOffers().ActivateAvailableOfferForButtonID());
  CHECK(Player().specialOffers.empty());

  Buy("monthly_pass");
  CHECK_FALSE(Pass().IsActive());
  CHECK(Player().dailyRewards.at("monthly_pass").count == 30);
  CHECK(Player().temporaryNoAdsEndDate == outside->now().AddDays(30));
  CHECK_FALSE(Player().noAdsStatus);
  CHECK(SpecialOffers().ActivateAvailableOfferForButtonID());

  Again();
  // 717.6 hours are just short of the 30 days paid for; three more make 720.6, and the pass is on
  // sale again. That sale is over 25 hours later.
  Pass(24 * 29.9);
  Pass().CheckForOfferToActivate();
  CHECK_FALSE(Pass().IsActive());
  Pass(3);
  Pass().CheckForOfferToActivate();
  CHECK(Pass().IsActive());
  Pass(25);
  CHECK(Pass().GetOfferTimeLeft() == 0);
  CHECK_FALSE(Pass().IsActive());
}

TEST_CASE_FIXTURE(Home, "chests fill, are bought from half full on and follow a day apart") {
  Reach(24);
  CHECK_FALSE(Chest().ActivateAvailableOfferForButtonID());
  Reach(25);
  int gems = 0;
  for (const int target : {150, 300, 450, 600, 750}) {
    CAPTURE(target);
    REQUIRE(Chest().ActivateAvailableOfferForButtonID());
    CHECK(Chest().Target() == target);
    // Only the first chest comes with something in it, 30 of 150. The loop below stops as soon as
    // the chest can be opened, which has to be before it is full.
    CHECK(Chest().CurrentOfferProgress() == (target == 150 ? 30 : 0));
    CHECK_FALSE(Chest().CanOpen());
    while (!Chest().CanOpen()) Chest().TriggerProgress(IAPChest::FILL_VALUE);
    CHECK_FALSE(Chest().IsFull());

    // Copied before the restart, after which the offer is activated anew. What was filled in must
    // have been saved, or CanOpen() would fail.
    const std::string id = Chest().currentActiveOffer->Id;
    Again();
    Chest().ActivateAvailableOfferForButtonID();
    CHECK(Chest().CanOpen());
    Buy(id.c_str());
    // The sum grows over the chests: 150, 450, 900, 1500, 2250. Ads are gone from the third on and
    // stay gone.
    CHECK(Player().totalGems == (gems += target));
    CHECK(Player().noAdsStatus == (target >= 450));
    CHECK_FALSE(Chest().ActivateAvailableOfferForButtonID());
    Pass(24.1);
  }
  CHECK_FALSE(Chest().ActivateAvailableOfferForButtonID());
}

TEST_CASE_FIXTURE(Home, "a purchase opens a cheaper offer for a day") {
  CashbackOffer& cashback = CashbackOffer::Instance();
  isTimeKnown = false;
  CHECK(cashback.CheckToActivateOffer("xs_gems_2") == nullptr);
  isTimeKnown = true;
  const ShopDataRow* offer = cashback.CheckToActivateOffer("xs_gems_2");
  REQUIRE(offer);
  CHECK(offer->Id == "m_gems_off1_2");
  CHECK(ShopRules::IsShown(*offer));
  Pass(1);
  cashback.CheckToActivateOffer("s_gems");
  // Asking again returns the offer already running and doesn't lengthen it: an hour has passed, so
  // 23 are left, and the list holds two offers, not three.
  CHECK(cashback.CheckToActivateOffer("xs_gems_2") == offer);
  CHECK(std::round(cashback.GetCountdownTime(offer->Id) / 3600) == 23);
  CHECK(Player().cashbackPromoOffer.size() == 2);

  Buy("m_gems_off1_2");
  CHECK_FALSE(cashback.OfferIsCurrentlyActive(offer->Id));
  CHECK(cashback.OfferIsCurrentlyActive("xl_gems_off5_2"));

  // What is over can't be told without the time.
  Pass(30);
  // The remaining offer is 31 hours old by now, but Init() keeps it until the time is known.
  isTimeKnown = false;
  cashback.Init();
  CHECK(Player().cashbackPromoOffer.size() == 1);
  isTimeKnown = true;
  cashback.Init();
  CHECK(Player().cashbackPromoOffer.empty());

  // A promo kept in this single field is taken over by Init(), which then empties the field.
  Player().activeCashbackPromo = {"xl_gems_off5_2", outside->now()};
  cashback.Init();
  CHECK(cashback.OfferIsCurrentlyActive("xl_gems_off5_2"));
  CHECK_FALSE(Player().activeCashbackPromo);
}

TEST_CASE_FIXTURE(Home, "the one-day sale has its hours") {
  struct Case {
    int hour, minute;
    int minutesLeft;  // -1 when it isn't sold
  };
  const ShopDataRow& row = *ShopData::Find("special_2");
  // The sale has two spans. At 3:30 there are 150 minutes left, so the first ends at 6:00; at
  // 16:30 there are 90, so the second ends at 18:00.
  for (const Case& each : {Case{2, 0, -1}, {3, 30, 150}, {7, 0, -1}, {16, 30, 90}, {18, 1, -1}}) {
    CAPTURE(each.hour);
    Clock::SetUtcNow(DateTime(2021, 11, 26, each.hour, each.minute));
    CHECK(ShopRules::IsShown(row) == (each.minutesLeft >= 0));
    const double left = ShopRules::TimeLeft(row);
    CHECK((left < 0 ? -1 : std::round(left / 60)) == each.minutesLeft);
  }
}

TEST_CASE_FIXTURE(Home, "the booster shop draws three packs, none in two sizes") {
  std::set<std::string> drawn;
  Reach(30);
  for (const bool isSeason : {false, true}) {
    CAPTURE(isSeason);
    if (isSeason) BeginSeason();
    for (int draw = 0; draw < 300; ++draw) {
      BoosterShop().UpdateBoosterShopOfferData();
      std::set<int> pairs;
      int coupons = 0;
      for (int slot = 0; slot < BoosterShopManager::OFFER_COUNT; ++slot) {
        const BoosterShopDataRow& offer = BoosterShop().Offer(slot);
        // Two sizes of a pack share their Pair, so three different values mean that no pack was
        // drawn twice.
        pairs.insert(offer.Pair);
        coupons += offer.isSeasonal;
        drawn.insert(offer.Id);
      }
      CHECK(pairs.size() == 3);
      CHECK((isSeason ? coupons == 1 || coupons == 2 : coupons == 0));
    }
  }
  // Collected over all 600 draws, with and without a season; a pack that can't come up would lower
  // the count.
  CHECK(drawn.size() == 45);  // two packs share an id
  for (const BoosterShopDataRow& row : BoosterShopData::Rows()) CHECK_NOTHROW(Utilities::ParseRegular(row.Items));
}

TEST_CASE_FIXTURE(Home, "the season's coupons are sold until it ends, and say so") {
  Clock::SetUtcNow(DateTime(2026, 3, 1, 23, 30));
  BeginSeason();
  CHECK(ShopRules::TimeLeft(*ShopData::Find("coupon_pack_4")) == doctest::Approx(6.5 * 3600));
}

TEST_CASE_FIXTURE(Home, "the booster shop changes every twelve hours, at the same times") {
  Clock::SetUtcNow(DateTime(2026, 3, 1, 23, 30));
  Player().boosterShopProgress.resetDate = DateTime(2026, 3, 1, 10);
  BoosterShop().UpdateBoosterShopOfferData();
  // Steps of twelve hours from the old date, not from now: 10:00, then 22:00, which is past at
  // 23:30, then 10:00 on the next day.
  CHECK(Player().boosterShopProgress.resetDate == DateTime(2026, 3, 2, 10));

  Reach(30);
  BeginSeason();
  BoosterShop().UpdateBoosterShopOfferData();
  // The season ends at 6:00, before the regular change at 10:00, and the earlier of the two
  // counts.
  CHECK(Player().boosterShopProgress.resetDate == DateTime(2026, 3, 2, 6));

  Reach(27);
  Player().boosterShopProgress.resetDate = DateTime(2027, 3, 1, 10);  // the clock was ahead
  Season().seasonalData.reset();
  BoosterShop().Init();
  // A date further off than one period can't be right, so it becomes twelve hours from now.
  CHECK(Player().boosterShopProgress.resetDate == DateTime(2026, 3, 2, 11, 30));
  CHECK(BoosterShop().ShouldShow());
  Pass(1);
  CHECK_FALSE(BoosterShop().ShouldShow());  // it is Monday
}

TEST_CASE_FIXTURE(Home, "what began by a clock that was a year ahead lasts no longer than it was meant to") {
  // All that follows begins in 2027, so its end dates lie a year too late once the clock is back.
  Pass(365 * 24);
  const auto rewards = Utilities::ParseRegular("30 infinite_life|30 infinite_bomb");
  Utilities::AddRegular(rewards, false);
  Periods::Prolong(&PrivateData::luckyDeal1EndDate, 60);
  Reach(20);
  SpecialOffers().ActivateAvailableOfferForButtonID();
  const ShopDataRow* cashback = CashbackOffer::Instance().CheckToActivateOffer("xs_gems_2");
  const DateTime ahead = Player().infiniteLife;

  // A clock that has lost its battery is none that was put right.
  Clock::SetUtcNow(DateTime(2010, 1, 1));
  Periods::PutRight();
  CHECK(Player().infiniteLife == ahead);

  Clock::SetUtcNow(start);
  // Now each period is cut to its full length counted from the present: 30 minutes of endless life
  // end at 12:30, the deal of 60 at 13:00.
  Periods::PutRight();
  CHECK(Player().infiniteLife == start.AddMinutes(30));
  CHECK(Player().infiniteBombEndDate == start.AddMinutes(30));
  CHECK(Player().luckyDeal1EndDate == start.AddMinutes(60));
  CHECK(Player().specialOffers.at(0).lastShown == start);
  CHECK(CashbackOffer::Instance().GetCountdownTime(cashback->Id) == 60. * cashback->Duration);
  Pass(0.6);
  Periods::PutRight();
  // After 36 minutes the 30 are over. An end in the past has to stay as it is, or the period would
  // begin again.
  CHECK(Player().infiniteBombEndDate == start.AddMinutes(30));
}

TEST_CASE_FIXTURE(Home, "a pass counts wherever it stands among the purchases") {
  // The pass still running stands first and the one long over last, so looking at the last entry
  // alone would give the wrong answer.
  Player().purchasedIAPs = {{"monthly_pass", start.AddDays(-5)}, {"monthly_pass", start.AddDays(-90)}};
  CHECK(Core::Instance()->IsPremiumUser());
  Player().purchasedIAPs = {{"monthly_pass", start.AddDays(-90)}};
  CHECK_FALSE(Core::Instance()->IsPremiumUser());
}
