/*
 * Plays the part of a store, with a dialog in place of a payment. Initialize sets the products
 * that Find and StartPurchase rely on. Pay adds a purchase to pending, saves it and reports it,
 * and it stays there until ConfirmPendingPurchase removes it.
 */
#include "economy/shop/StoreService.h"

#include <algorithm>

#include "economy/shop/TestPurchaseDialog.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Setup.h"
#include "engine/Vault.h"
#include "foundation/Utilities.h"

template struct Registered<StoreService>;

std::string StoreProduct::PriceText() const { return "$" + Utilities::WithDecimalPoint(types::WriteNumber(price)); }

void StorePurchase::Describe(Fields& f) { f("productId", productId)("orderId", orderId)("time", time); }

namespace {

std::string File() { return Files::Data() + "/store.json"; }

}  // namespace

bool StoreService::Initialize(std::vector<StoreProduct> offered) {
  if (!Setup::IsOn("store.open")) return false;
  products = std::move(offered);
  // Without a file pending stays as it was.
  if (const auto file = Files::Read(File())) Json::Read(*file, pending);
  return true;
}

const StoreProduct* StoreService::Find(std::string_view id) const {
  const auto found = std::ranges::find(products, id, &StoreProduct::id);
  // Points into products, so it holds only until Initialize replaces them.
  return found == products.end() ? nullptr : &*found;
}

void StoreService::StartPurchase(const std::string& productId) {
  const StoreProduct* product = Find(productId);
  TestPurchaseDialog* dialog = product ? TestPurchaseDialog::Open(*product) : nullptr;
  // An unknown product and a dialog that can't open are reported alike.
  if (!dialog) return failed(productId, StoreFailure::ProductUnavailable);
  // The id is captured by value, since the answer comes after this method has returned.
  dialog->bought = {this, [this, productId] { Pay(productId); }};
  dialog->failed = {this, [this, productId](StoreFailure reason) { failed(productId, reason); }};
}

void StoreService::Pay(const std::string& productId) {
  pending.push_back({productId, Vault::RandomId(), Clock::UtcNow()});
  // Saved before it is reported, so a game that stops in between finds the purchase again.
  Files::Write(File(), Json::Write(pending));
  // A copy, because a listener may confirm at once and so erase the entry from pending.
  // ReportPendingPurchases copies the whole list for the same reason.
  purchased(StorePurchase(pending.back()));
}

void StoreService::ConfirmPendingPurchase(const StorePurchase& purchase) {
  // By order and not by product, as one product may be pending twice.
  std::erase_if(pending, [&](const StorePurchase& one) { return one.orderId == purchase.orderId; });
  Files::Write(File(), Json::Write(pending));
}

void StoreService::ReportPendingPurchases() {
  for (const StorePurchase& purchase : std::vector(pending)) purchased(purchase);
}
