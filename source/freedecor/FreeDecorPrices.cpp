/*
 * Works out what a piece costs, whether the player can pay it, and how many pieces the inventory
 * holds. PriceOf joins the row's price with the free offer, and the price then answers for itself
 * as text, as a regular amount and as payable or not. The record is only read here.
 */
#include "freedecor/FreeDecorPrices.h"

#include <algorithm>

#include "engine/Fields.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorDataRow.h"

std::string FreeDecorPrices::Price::Text() const {
  if (amount <= 0) return outside->translate("free", "FREE");
  return Utilities::GetIcon(currency) + " " + types::WriteNumber(amount);
}

std::vector<RegularData> FreeDecorPrices::Price::AsRegular() const {
  return Utilities::ParseRegular(types::WriteNumber(amount) + " " + currency);
}

bool FreeDecorPrices::Price::CanPay() const {
  return amount <= 0 || Utilities::GetRegularOwned(AsRegular().at(0)) >= amount;
}

bool FreeDecorPrices::IsFree(const FreeDecorDataRow& row) {
  const auto& taken = SaveManager::privateData().hasBoughtFreeDecorFreeItem;
  const auto category = taken.find(std::to_string(row.CategoryIdx));
  // Only variant 1 can be free, and only while its category is listed as not yet taken. A category
  // that isn't listed is never free.
  return row.VariantIdx == 1 && category != taken.end() && !category->second;
}

FreeDecorPrices::Price FreeDecorPrices::PriceOf(const FreeDecorDataRow& row) {
  return {IsFree(row) ? 0 : row.BuyPrice, row.Currency};
}

int FreeDecorPrices::Capacity() { return SaveManager::privateData().totalAvailableFreeDecorInventory; }

bool FreeDecorPrices::HasRoom() { return std::ssize(SaveManager::privateData().freeDecorSaveDatas) < Capacity(); }

const FreeDecorPrices::Step* FreeDecorPrices::NextStep() {
  static constexpr Step steps[] = {{40, 20},  {45, 40},  {50, 60},  {55, 80}, {60, 100},
                                   {65, 100}, {70, 100}, {75, 100}, {80, 100}};
  // The steps rise, so the first one above the present capacity is the next: 40 leads to 45 for 60
  // - 20 gems, 80 to none.
  const auto* next = std::ranges::find_if(steps, [](const Step& step) { return step.capacity > Capacity(); });
  return next == std::end(steps) ? nullptr : next;
}
