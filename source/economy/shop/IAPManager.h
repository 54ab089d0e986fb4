#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "economy/shop/IBlockClick.h"
#include "economy/shop/ShopDataRow.h"
#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Event.h"

enum class StoreFailure;
struct IAPPurchaseData;
struct StorePurchase;

// Purchases in the phone's store. A paid one is recorded at once and stays remembered in the player's
// record until its contents were given: by whoever sold it, or else at the next visit of the home.
class IAPManager final : public Component {
 public:
  void OnCreate() override;

  // Starts a purchase for a card or a window, which takes no further taps until it has ended. The
  // handler hears of this product only, once it is paid; it then gives the contents.
  template <class Seller>
  void BuyIAP(const std::string& productID, Seller* seller, Callback<const ShopDataRow&> onPurchased) {
    Buy(productID, {seller, [seller](bool isBlocked) { seller->isBlockClick = isBlocked; }}, std::move(onPurchased));
  }
  // The store's price text, as in "$1.99".
  std::string GetProductLocalizedPrice(std::string_view id) const;

  // --- Giving what was paid. An offer that gives its products in its own way says so, by a part of
  // their ids.
  using Grant = std::function<void(const ShopDataRow&)>;
  void GrantWith(std::string idPart, Grant grant);
  // Gives the contents, and the purchase is owed no longer: both in one save. What was paid with money
  // is only given while it is owed.
  void GivePurchase(const ShopDataRow& row);
  // After that.
  Event<const ShopDataRow&> purchaseGiven;

  // --- What was paid in an earlier run
  // The products that are still owed. To be asked at home, where it is clear whose record counts: that
  // one takes what the store was paid for and the game never heard of.
  std::vector<std::string> Owed();
  // Shows such a purchase, and gives it. `count` of them are left, with this one. What can't be given
  // yet comes again at the next visit.
  void HandleFailedPurchase(const std::string& productID, int count);

  // What the player bought on another device: those that this record lacks are owed now.
  void TakeOver(const std::vector<IAPPurchaseData>& purchases);

  // --- Reward points of a purchase, and of all so far with those that everybody starts with
  int GetPoints(const ShopDataRow& row) const;
  int GetTotalPointsFromAllPurchase() const;

 private:
  void Buy(const std::string& productID, Callback<bool> block, Callback<const ShopDataRow&> onPurchased);
  void OnPurchased(StorePurchase purchase);
  void OnFailed(std::string productID, StoreFailure reason);
  void Unblock(const std::string& productID);
  void GiveItems(const ShopDataRow& row) const;
  void GiveLate(const ShopDataRow& row);
  void SendWarningToBackend();

  // The purchase that a seller waits for.
  struct Awaited {
    std::string productID;
    Callback<bool> block;
    Callback<const ShopDataRow&> onPurchased;
  };
  Awaited awaited;
  std::vector<std::pair<std::string, Grant>> grants;
  std::vector<std::string> failedProductIDList;  // owed, but unknown
};

IAPManager& Purchases();
