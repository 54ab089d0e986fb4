/*
 * Lets a simulated player do random things to the game's economy and checks that the balances come
 * out right. Each act works on the game's own managers and windows and returns the change in
 * wealth it ought to cause; the tests add these up and compare the sum with what Owned() reads
 * from the save data. ComeHome() has to run before such a comparison, because a paid purchase may
 * still be owed until then. The second test also limits the number of saves and restarts from the
 * files as they were at that limit.
 */
#include <cstdlib>
#include <filesystem>
#include <map>

#include "GameFixture.h"
#include "board/AmuletID.h"
#include "economy/boosters/WBuyBoosters.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PointsManager.h"
#include "economy/lives/LifeManager.h"
#include "economy/lives/WMoreLives.h"
#include "economy/offers/BoosterShopData.h"
#include "economy/offers/BoosterShopItemContainer.h"
#include "economy/offers/BoosterShopManager.h"
#include "economy/offers/IAPChest.h"
#include "economy/offers/TreasureChest.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopCard.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/TestPurchaseDialog.h"
#include "engine/Button.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Random.h"
#include "engine/Templates.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveFile.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

namespace {

// What a player has.
struct Wealth {
  int gems = 0;
  double coins = 0;
  std::vector<int> boosters = std::vector<int>(7);
  int endlessMinutes = 0;
  int points = 0;
  bool operator==(const Wealth&) const = default;

  // A sign of -1 takes the same list away. Types other than these four are left out, and a booster
  // index outside 0 to 6 throws in at().
  void Add(const std::string& rewards, int sign = 1) {
    for (const RegularData& reward : Utilities::ParseRegular(rewards)) {
      const int amount = sign * reward.amount;
      if (reward.type == RegularType::Gem) gems += amount;
      if (reward.type == RegularType::Money) coins += amount;
      if (reward.type == RegularType::Amulet) boosters.at(reward.idx) += amount;
      if (reward.type == RegularType::InfiniteLife) endlessMinutes += amount;
    }
  }
  std::string ToString() const {
    std::string text = std::to_string(gems) + " gems, " + std::to_string(coins) + " coins, boosters";
    for (const int count : boosters) text += " " + std::to_string(count);
    return text + ", endless for " + std::to_string(endlessMinutes) + ", " + std::to_string(points) + " points";
  }
};

// A player who does all sorts of things in any order, also twice and at the wrong moment. The game can
// end at any save, as if the phone's battery were empty.
struct Player : Game {
  Player() { Start(); }

  void Start() {
    // The clock stands one minute later at each start, 12:00 and then 12:01, while outside->now
    // stays at 12:00. The booster shop draws its offers here so that BuyFromBoosterShop() has some
    // to read.
    Clock::SetUtcNow(DateTime(2026, 3, 1, 12).AddMinutes(runs++));
    Core::Instance()->Init();
    SaveManager::publicData().currentLevelPlayed = 40;
    outside->now = [] { return DateTime(2026, 3, 1, 12); };
    outside->canSave = [this] { return CanSave(); };
    BoosterShop().UpdateBoosterShopOfferData();
    Frames(0.02f);
  }

  // --- The end of the game, some saves from now: what is written later never was
  bool CanSave() {
    // With savesLeft at 2, two saves pass and count it down to 0; the third is refused after the
    // files were copied, and so is each one after it. Below 0 nothing is counted.
    if (savesLeft != 0) return savesLeft < 0 || savesLeft-- > 0;
    KeepFiles();
    return false;
  }
  void KeepFiles() {
    // The first copy stands: a later call finds files filled and returns, so nothing written after
    // the end gets into it.
    if (!files.empty()) return;
    SaveFile::Finish();
    for (const auto& file : std::filesystem::directory_iterator(folder.path))
      if (file.is_regular_file()) files[file.path()] = Files::Read(file.path()).value_or("");
  }
  void StartAgain() {
    // Takes the copy now if no save was refused so far. It is written back only after
    // Engine::Stop(), so that whatever the stop itself writes to those files is replaced. The
    // exchange leaves files empty for the next end, and -1 lets the new run save freely.
    KeepFiles();
    Engine::Stop();
    for (const auto& [file, content] : std::exchange(files, {})) Files::Write(file, content);
    savesLeft = -1;
    Engine::Start({.dataFolder = folder.path});
    Start();
  }

  // --- What the player can do; each tells what it is meant to change
  Wealth Win() {
    const int coins = Random::Range(1, 100);
    Coins().Add(coins, Random::Range(0, 2) == 0);
    return {.coins = static_cast<double>(coins)};
  }
  Wealth EarnPoints() {
    const int points = Random::Range(1, 200);
    Points().Add(points);
    return {.points = points};
  }
  Wealth Spend() {
    const int coins = Random::Range(1, 200);
    return {.coins = Coins().TrySubtract(coins) ? -static_cast<double>(coins) : 0.};
  }
  Wealth RefillLives() {
    LifeManager::Instance().ReducesLives(Random::Range(0, 3));
    // Judged before the tap, which itself changes gems and lives. The price is expected once
    // although the button is tapped twice, and not at all with full or endless lives.
    const bool canPay = GemCount() >= WMoreLives::REFILL_COST && !LifeManager::Instance().IsFull() &&
                        !LifeManager::Instance().IsInfiniteLife();
    SceneObject* window = Windows().ShowWindow("Decor/WMoreLives", {}, false);
    Frames(0.01f);
    TapTwice(window, "Refill");
    return {.gems = canPay ? -WMoreLives::REFILL_COST : 0};
  }
  Wealth BuyBooster() {
    const BoosterDataRow& row = Random::Choice(BoosterData::Rows());
    Wealth change;
    if (GemCount() >= row.Price) {
      change.gems = -row.Price;
      change.boosters[row.Idx] = row.Amount;
    }
    TapTwice(Windows().ShowWindow("Decor/WBuyBoosters", BuyBoosterData{row}, false), "Buy");
    return change;
  }
  Wealth BuyFromBoosterShop() {
    BoosterShopManager& shop = BoosterShop();
    const int slot = Random::Range(0, BoosterShopManager::OFFER_COUNT);
    const BoosterShopDataRow& offer = shop.Offer(slot);
    Wealth change;
    if (shop.CanBuy(slot) && GemCount() >= offer.Price) {
      change.gems = -offer.Price;
      change.Add(offer.Items);
    }
    SceneObject* card = Templates::Make("Shop/BoosterShopOffer");
    card->Get<BoosterShopItemContainer>()->Show(slot);
    TapTwice(card, "Buy");
    card->Destroy();
    return change;
  }
  Wealth RedeemPoints() {
    const ShopDataRow& row = *ShopData::Find("redeem_pack_1");
    Wealth change;
    if (Record().totalPoints >= row.Price) {
      change.points = -static_cast<int>(row.Price);
      for (const std::string& item : row.Items) change.Add(item);
    }
    SceneObject* shop = Windows().ShowWindow("Decor/WShop", {}, false);
    Frames(0.01f);
    shop->FindBelow(row.Id)->Get<ShopCard>()->OnRedeemButtonClick();
    return change;
  }
  // For real money: paid, cancelled or declined.
  Wealth BuyInStore() {
    static constexpr const char* ids[] = {"xs_gems_2", "s_gems", "starter_pack", "coin_bundle_1", "treasure_chest_2"};
    const ShopDataRow& row = *ShopData::Find(ids[Random::Range(0, 5)]);
    struct Seller final : Component, IBlockClick {};
    Ref<Seller> seller = SceneObject::Make("Seller")->Add<Seller>();
    // About half of the purchases are given by the callback at once, the others stay owed until
    // ComeHome(). The callback belongs to the seller, so a seller removed below leaves its
    // purchase owed as well.
    const bool givesAtOnce = Random::Range(0, 2) == 0;
    IAPManager* purchases = &Purchases();
    purchases->BuyIAP(row.Id, seller.Get(), {seller.Get(), [=](const ShopDataRow& bought) {
                                               if (givesAtOnce) purchases->GivePurchase(bought);
                                             }});
    Frames(0.01f);
    if (Random::Range(0, 5) == 0) seller->object->DestroyNow();  // its window was closed meanwhile
    TestPurchaseDialog* dialog = World::FindAll<TestPurchaseDialog>().at(0);
    // 0 cancels, 1 fails, 2 and 3 pay. Buy() is called twice whatever came first: after a cancel
    // or failure it must change nothing, and after a payment the second call must not give more.
    const int answer = Random::Range(0, 4);
    if (answer == 0) dialog->Cancel();
    if (answer == 1) dialog->Fail();
    dialog->Buy();
    dialog->Buy();
    Wealth change;
    isPaid = answer >= 2;
    if (!isPaid) return change;
    change.points = purchases->GetPoints(row);
    if (const TreasureChestRow* chest = TreasureChest::Find(row.Id))
      change.gems = chest->Target;
    else
      for (const std::string& item : row.Items) change.Add(item);
    return change;
  }

  Wealth Act() {
    constexpr int rarely = 15;  // the store keeps its file with care, and the whole shop is large: both take time
    // 0 buys in the store and 1 redeems points, so each comes up once in 15 acts on average; the
    // other 13 of 15 are shared evenly by the six acts below.
    const int rare = Random::Range(0, rarely);
    if (rare < 2) return rare == 0 ? BuyInStore() : RedeemPoints();
    using Do = Wealth (Player::*)();
    static constexpr Do acts[] = {&Player::Win,         &Player::EarnPoints, &Player::Spend,
                                  &Player::RefillLives, &Player::BuyBooster, &Player::BuyFromBoosterShop};
    return (this->*acts[Random::Range(0, static_cast<int>(std::size(acts)))])();
  }

  // At home all that is owed is given.
  static void ComeHome() {
    Frames(0.4f);
    Windows().CloseAllWindow();
    Frames(0.02f);
    for (const std::string& id : Purchases().Owed()) Purchases().GivePurchase(*ShopData::Find(id));
  }

  static Wealth Owned() {
    // Seconds become whole minutes, so 1790 left count as 30. A negative rest, from an endless
    // time that is over, counts as 0.
    return {Record().totalGems, Record().totalCoins, Record().currentAmulet,
            static_cast<int>(std::max(0., std::round(LifeManager::Instance().GetInfiniteLiveTimeLeft() / 60))),
            Record().totalPoints};
  }
  static PrivateData& Record() { return SaveManager::privateData(); }
  static int GemCount() { return Record().totalGems; }
  static void TapTwice(SceneObject* window, const char* button) {
    auto* tapped = window->FindBelow(button)->Get<Button>();
    // Looked at before each tap, because the first may close the window or hide the button, and a
    // player can't tap what isn't there.
    for (int tap = 0; tap < 2; ++tap)
      if (tapped->object->IsActiveInTree()) tapped->Click();
  }

  int runs = 0;
  int savesLeft = -1;                        // before the game ends; below 0 it doesn't
  std::map<std::string, std::string> files;  // as they were when the game ended
  bool isPaid = false;                       // with real money
};

Wealth operator+(Wealth a, const Wealth& b) {
  a.gems += b.gems;
  a.coins += b.coins;
  for (std::size_t i = 0; i < a.boosters.size(); ++i) a.boosters[i] += b.boosters[i];
  a.endlessMinutes += b.endlessMinutes;
  a.points += b.points;
  return a;
}

}  // namespace

TEST_CASE_FIXTURE(Player, "what was paid is given exactly once, and nothing comes from nowhere") {
  Random::Seed(7);
  outside->canSave = [] { return false; };  // the game doesn't end here, and the disk is slow
  Wealth expected = Owned();
  const char* wanted = std::getenv("SEQUENCES");  // many more in the long tests
  const int sequences = wanted ? std::atoi(wanted) : 1000;
  for (int sequence = 0; sequence < sequences; ++sequence) {
    CAPTURE(sequence);
    // One to four acts, then a settling. The expected wealth runs on through all sequences and
    // isn't reset, so REQUIRE stops at the first one that goes wrong.
    for (int step = Random::Range(1, 5); step > 0; --step) expected = expected + Act();
    ComeHome();
    REQUIRE(Owned() == expected);
  }
}

TEST_CASE_FIXTURE(Player, "when the game ends suddenly, all that belongs together has happened or nothing") {
  for (int time = 0; time < 200; ++time) {
    CAPTURE(time);
    Random::Seed(time);
    Gems().Add(Random::Range(0, 300));
    Points().Add(Random::Range(0, 900));
    const Wealth before = Owned();
    // Set after the gifts above, so that 0 to 3 saves are left for the act. isPaid is cleared
    // because only BuyInStore() sets it.
    savesLeft = Random::Range(0, 4);
    isPaid = false;
    const Wealth after = before + (time % 3 == 0 ? BuyInStore() : time % 3 == 1 ? RedeemPoints() : Act());
    // The first ComeHome() still runs under the save limit; the second gives what the restored
    // files say is owed.
    ComeHome();
    StartAgain();
    ComeHome();
    const Wealth owned = Owned();
    CAPTURE(before);
    CAPTURE(after);
    // All or nothing, except when real money was paid: then nothing isn't enough, and the goods
    // must be there after the restart.
    REQUIRE((owned == after || (owned == before && !isPaid)));
  }
}
