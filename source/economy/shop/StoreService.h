#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/DateTime.h"
#include "engine/Event.h"
#include "foundation/Singleton.h"

// A product as the store sells it.
struct StoreProduct {
  std::string id;
  float price = 0;
  std::string currency = "USD";
  std::string PriceText() const;
};

// A paid purchase.
struct StorePurchase {
  std::string productId;
  std::string orderId;
  DateTime time;

  void Describe(Fields& f);
};

// Why a purchase came to nothing.
enum class StoreFailure { PurchasingUnavailable, ProductUnavailable, UserCancelled, PaymentDeclined, Unknown };

// The phone's store. None is connected: a plain dialog asks whether a test purchase shall go well, be
// cancelled or fail, and no money is taken. As in a real store, what was paid is reported again until
// the game confirms it.
class StoreService final : public Singleton<StoreService> {
 public:
  // False when the store is switched off (setting "store.open").
  bool Initialize(std::vector<StoreProduct> offered);
  const StoreProduct* Find(std::string_view id) const;

  void StartPurchase(const std::string& productId);
  void ConfirmPendingPurchase(const StorePurchase& purchase);
  void ReportPendingPurchases();

  Event<StorePurchase> purchased;
  Event<std::string, StoreFailure> failed;  // with the product

 private:
  void Pay(const std::string& productId);

  std::vector<StoreProduct> products;
  std::vector<StorePurchase> pending;  // kept in a file of the store's own
};
