/*
 * Carries a purchase from the store's report to the delivered contents. Buy notes the one seller
 * that waits and blocks its taps; OnPurchased writes the payment into the player's record, calls
 * that seller, adds points and confirms to the store once the save succeeded. GivePurchase strikes
 * the product from the owed list as it delivers. Whatever is still on that list is fetched through
 * Owed and worked off by HandleFailedPurchase. The list of purchases, unlike the owed one, is not
 * shortened here and serves to recognise repeats and to count points.
 */
#include "economy/shop/IAPManager.h"

#include <algorithm>
#include <cmath>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/StoreService.h"
#include "economy/shop/WPurchaseSuccess.h"
#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/EnumNames.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Scenes.h"
#include "events/daily/WBonus.h"
#include "foundation/CustomData.h"
#include "foundation/DataTexts.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/GlobalPanelType.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "services/LoyaltyFunctions.h"
#include "services/ReportLog.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

template struct Registered<IAPManager>;

IAPManager& Purchases() { return *Core::Instance()->iapManager; }

namespace {

constexpr int POINTS_GAINED_NORMAL = 3, POINTS_GAINED_PREMIUM = 10, startPoints = 40;
constexpr const char* monthlyPass = "monthly_pass";

bool IsFreeDecor(const std::string& item) { return item.find("free_decor") != item.npos; }

// Records keep dates in milliseconds.
bool IsRecorded(const std::string& id, DateTime time) {
  // The id alone wouldn't do, since the same product can be bought more than once.
  return std::ranges::any_of(SaveManager::privateData().purchasedIAPs, [&](const IAPPurchaseData& known) {
    return known.id == id && known.purchaseDate.UnixMilliseconds() == time.UnixMilliseconds();
  });
}

// The price is rounded up before it is multiplied: 4.99 counts as 5 and brings 15 points, or 50 at
// the premium rate.
int PointsOf(const ShopDataRow& row, bool isPremium) {
  return static_cast<int>(std::ceil(row.Price)) * (isPremium ? POINTS_GAINED_PREMIUM : POINTS_GAINED_NORMAL);
}

void AddPoints(int points) {
  constexpr Vector2 besideTheGoods{3, 0};
  const bool isHome = Scenes::ActiveIndex() == SceneID::DecorScene;
  EventBus::Instance().TriggerEvent(
      EventBusType::ADD_CURRENCY_POINTS,
      EventBusData::PointsManagerAddData{.amount = points, .useAnimation = isHome, .fromPosition = besideTheGoods});
}

}  // namespace

void IAPManager::OnCreate() {
  StoreService* store = StoreService::Instance();
  // Both handlers are in place before Initialize, so a purchase reported while the store starts
  // isn't missed.
  store->purchased.Add(this, &IAPManager::OnPurchased);
  store->failed.Add(this, &IAPManager::OnFailed);
  std::vector<StoreProduct> products;
  for (const ShopDataRow& row : ShopData::Rows()) products.push_back({row.Id, row.Price});
  if (!store->Initialize(std::move(products))) Log::Warning("[IAPManager] The store can't be reached");
}

std::string IAPManager::GetProductLocalizedPrice(std::string_view id) const {
  // The store's own price wins. Until the store knows the product, the text is made from the price
  // in the shop's table, and an unknown id gives an empty text.
  if (const StoreProduct* product = StoreService::Instance()->Find(id)) return product->PriceText();
  const ShopDataRow* row = ShopData::Find(id);
  return row ? StoreProduct{row->Id, row->Price}.PriceText() : "";
}

// --- Buying

void IAPManager::Buy(const std::string& productID, Callback<bool> block, Callback<const ShopDataRow&> onPurchased) {
  const StoreProduct* product = StoreService::Instance()->Find(productID);
  // This returns before the seller is blocked, since no answer would come that could release it.
  if (!product) return Log::Warning("[IAPManager] " + productID + " is not available for purchase");
  block(true);
  // The seller has to be noted before StartPurchase, because OnPurchased and OnFailed find it only
  // here. The block callback has been used by now, so it can be moved.
  awaited = {productID, std::move(block), std::move(onPurchased)};
  LoyaltyFunctions::TrackPurchaseIntent(productID, product->currency, product->price);
  StoreService::Instance()->StartPurchase(productID);
}

void IAPManager::Unblock(const std::string& productID) {
  // The store may also report purchases from earlier runs. Such a product leaves the seller of
  // another one blocked until its own answer comes.
  if (awaited.productID == productID) awaited.block(false);
}

void IAPManager::OnFailed(std::string productID, StoreFailure reason) {
  Unblock(productID);
  awaited = {};
  const std::string text = outside->translate("purchase_failed_reason", "The purchase failed: {0}");
  const std::string name(EnumName(reason));
  Windows().ShowInfo(
      {.title = outside->translate("purchase_failed", "Purchase failed"),
       .message = Utilities::Replace(text, "{0}", outside->translate(Utilities::PascalCaseToSnakeCase(name), name))});
}

// --- Recording what was paid

namespace {

// The day of play on which the first money was spent, or 0 when it was spent before.
int RecordFirstPurchase() {
  // This has to run before Record, which adds to the very list that is tested for being empty
  // here.
  if (!SaveManager::privateData().purchasedIAPs.empty() || SaveManager::privateData().daysPlayedFirstPurchase != 0)
    return 0;
  const PublicData& shown = SaveManager::publicData();
  // The first day counts as 1: a day and a half after it, 1.5 is cut to 1 and gives day 2. A clock
  // that stands a day or more before the first day gives less than 1, and nothing is noted.
  const int days = static_cast<int>((outside->now() - shown.firstDayPlayed) / (24 * 60 * 60)) + 1;
  if (days < 1) return 0;
  SaveManager::privateData().daysPlayedFirstPurchase = days;
  SaveManager::privateData().levelFirstPurchaseIAP = shown.currentLevelPlayed;
  return days;
}

void Record(const std::string& id, DateTime time, float price) {
  // This entry means owed and goes when the contents are given. The next one stays, as the history
  // of what was paid.
  SaveManager::privateData().unconsumedIAP.push_back(id);
  SaveManager::privateData().purchasedIAPs.push_back({id, time});
  SaveManager::privateData().moneySpent += price;
  SaveManager::SaveGame();
}

void Report(const ShopDataRow& row, const StorePurchase& purchase, int firstDay) {
  const int cents = static_cast<int>(row.Price * 100);  // cut, not rounded: 498 for 4.99
  ReportLog::Add("attribution", "purchase " + std::to_string(cents));
  WrapperClass::LogEvent("Purchase Success");
  LoyaltyFunctions::TrackPurchase(row.Price, "USD", row.Id, purchase.orderId);
  if (const BackendUser* user = BackendManager::User())
    EventBus::Instance().TriggerEvent(EventBusType::PAYMENT_EVENT,
                                      PaymentCustomData{.user_id = user->UserId,
                                                        .payment_date = purchase.time,
                                                        .installation_platform = Device::Platform(),
                                                        .amount_USD = row.Price});
  if (firstDay > 0) WrapperClass::LogEvent("First Purchase Made", {{"day", std::to_string(firstDay)}});
}

void WarnOfUnknown(const std::string& json) {
  if (const BackendUser* user = BackendManager::User())
    BackendManager::UpdateData({{"__WARNING__/RestoreFailed/" + user->UserId, json}});
}

}  // namespace

// The store reports a purchase until it is confirmed: after a sudden end it comes again, though it was
// recorded, and another player may have signed in by then. It's confirmed once the record that holds it is
// on the disk. What nobody waits for stays remembered for the next visit of the home.
void IAPManager::OnPurchased(StorePurchase purchase) {
  Unblock(purchase.productId);
  const ShopDataRow* row = ShopData::Find(purchase.productId);
  std::vector<std::string>& recorded = SaveManager::playerData().recordedOrders;
  const bool isKnown =
      std::ranges::find(recorded, purchase.orderId) != recorded.end() || IsRecorded(purchase.productId, purchase.time);
  // A product without a row is only reported, and a known purchase is not recorded twice. Both
  // still reach the save and the confirmation below.
  if (!row) {
    WarnOfUnknown(Json::Write(purchase.productId));
  } else if (!isKnown) {
    // The scope ends with this branch, ahead of the save below on which the confirmation depends.
    const SaveManager::Together together;
    recorded.push_back(purchase.orderId);
    const int firstDay = RecordFirstPurchase();
    Record(row->Id, purchase.time, row->Price);
    Report(*row, purchase, firstDay);
    // The purchase is on the owed list by now, which GivePurchase requires if the seller gives it
    // at once. The wait is cleared before the handler runs, so a purchase that the handler starts
    // isn't wiped out afterwards.
    if (awaited.productID == row->Id) std::exchange(awaited, {}).onPurchased(*row);
    AddPoints(GetPoints(*row));
  }
  SaveManager::SaveGameAndTell({this, [purchase](bool isSaved) {
                                  // After a failed save the store keeps the purchase pending and
                                  // can report it again. Once it is confirmed, the order number is
                                  // no longer needed to recognise a repeat.
                                  if (!isSaved) return;
                                  StoreService::Instance()->ConfirmPendingPurchase(purchase);
                                  std::erase(SaveManager::playerData().recordedOrders, purchase.orderId);
                                }});
}

void IAPManager::TakeOver(const std::vector<IAPPurchaseData>& purchases) {
  const SaveManager::Together together;
  for (const auto& [id, time] : purchases) {
    if (IsRecorded(id, time)) continue;
    const ShopDataRow* row = ShopData::Find(id);
    // A product without a row is recorded too, at price 0 and without points. HandleFailedPurchase
    // deals with it later.
    Record(id, time, row ? row->Price : 0);
    if (row) AddPoints(GetPoints(*row));
  }
}

// --- Giving

void IAPManager::GrantWith(std::string idPart, Grant grant) {
  grants.emplace_back(std::move(idPart), std::move(grant));
}

// Furniture whose catalogue isn't there stays owed until it is.
void IAPManager::GivePurchase(const ShopDataRow& row) {
  // This is tested before anything is struck off, so a purchase that has to wait keeps its place
  // on the owed list.
  if (!FreeDecorData::CanGiveAll(row.Items)) return;
  const SaveManager::Together together;
  auto& owed = SaveManager::privateData().unconsumedIAP;
  if (row.Currency == ShopCurrency::real) {
    // Only one entry is removed for each giving. A product bought twice stands there twice and can
    // be given twice, while a further call finds nothing and gives nothing.
    const auto found = std::ranges::find(owed, row.Id);
    if (found == owed.end()) return;
    owed.erase(found);
  }
  // The pass doesn't set this status, even when its row is marked as free of ads.
  if (row.NoAds && row.Id != monthlyPass) SaveManager::privateData().noAdsStatus = true;
  // The first grant whose id part matches takes over completely, so the order of the GrantWith
  // calls decides when two would fit.
  const auto own = std::ranges::find_if(grants, [&](const auto& grant) { return row.Has(grant.first); });
  if (own != grants.end())
    own->second(row);
  else
    GiveItems(row);

  SaveManager::SaveGame();
  purchaseGiven(row);
}

void IAPManager::GiveItems(const ShopDataRow& row) const {
  const char* reason = row.Currency == ShopCurrency::money   ? "buy_shop"
                       : row.Currency == ShopCurrency::point ? "point_redeem"
                                                             : "payment";
  std::vector<std::string> items, decor;
  for (const std::string& item : row.Items) (IsFreeDecor(item) ? decor : items).push_back(item);
  const std::vector<RegularData> rewards = Utilities::ParseRegular(items);
  // Such a row is handed over by an event with the amount and data of its first reward. The method
  // ends here, so the reward isn't added a second time below.
  if (!rewards.empty() && rewards[0].type == RegularType::DailyReward)
    return EventBus::Instance().TriggerEvent(
        EventBusType::BUY_MONTHLY_PASS,
        EventBusData::DailyRewardData{row.Id, row.Id, rewards[0].amount, rewards[0].additionalData});
  Utilities::AddRegular(rewards, true, {}, {.actionType = reason, .price = row.Price});
  if (!decor.empty()) FreeDecorData::Instance()->AddFreeDecorItem(decor, true);
}

// --- What is owed from earlier runs

std::vector<std::string> IAPManager::Owed() {
  // The store is asked first, so that what it reports during this call is already on the list that
  // is returned.
  StoreService::Instance()->ReportPendingPurchases();
  return SaveManager::privateData().unconsumedIAP;
}

void IAPManager::HandleFailedPurchase(const std::string& productID, int count) {
  const ShopDataRow* row = ShopData::Find(productID);
  if (!row) {
    Log::Warning("[IAPManager] Null Product ID :" + productID);
    // All entries of this id go, since nothing can be given for them. The id is kept aside for the
    // warning.
    std::erase(SaveManager::privateData().unconsumedIAP, productID);
    SaveManager::SaveGame();
    failedProductIDList.push_back(productID);
  }
  // Unknown ids are gathered and sent once, with the last purchase. With three owed, the counts
  // run 3, 2, 1, and an id that failed at 3 is sent at 1. It stands before the return below, so it
  // is also sent when the last one is the unknown one.
  if (count == 1 && !failedProductIDList.empty()) SendWarningToBackend();
  if (!row || !FreeDecorData::CanGiveAll(row->Items)) return;
  Windows().ShowWindow(
      "Decor/WPurchaseSuccess",
      WPurchaseSuccessData{
          .shopData = row, .PurchaseComplete = {this, [this, row] { GiveLate(*row); }}, .alreadyPurchased = true});
}

// With the pass, all points so far count as a member's. Its first gems wait among the daily rewards.
void IAPManager::GiveLate(const ShopDataRow& row) {
  const SaveManager::Together together;
  GivePurchase(row);
  if (row.Id != monthlyPass) return;
  // The balance is replaced, not added to. With purchases of 4.99 and 9.99 the total is 40 + 50 +
  // 100 = 190, and after 30 spent points 160 remain.
  SaveManager::SetCurrencyValue(GlobalPanelType::Point,
                                GetTotalPointsFromAllPurchase() - SaveManager::privateData().pointSpent);
  Windows().ShowWindow("Decor/WBonus", WBonusData{.tabIdx = 1});
}

void IAPManager::SendWarningToBackend() { WarnOfUnknown(Json::Write(failedProductIDList)); }

// --- Points

// Whoever buys the pass is a member by it.
int IAPManager::GetPoints(const ShopDataRow& row) const {
  return PointsOf(row, row.Id == monthlyPass || Core::Instance()->IsPremiumUser());
}

int IAPManager::GetTotalPointsFromAllPurchase() const {
  int points = startPoints;
  // Each purchase counts at the premium rate here, whatever it brought when it was made. Products
  // that the shop no longer knows add nothing.
  for (const IAPPurchaseData& purchase : SaveManager::privateData().purchasedIAPs)
    if (const ShopDataRow* row = ShopData::Find(purchase.id)) points += PointsOf(*row, true);
  return points;
}
