#pragma once

#include <string>
#include <string_view>
#include <vector>

// Sections of the shop, in their order there.
enum class ShopCategories { Seasonal, Special, Bundles, GemsPack, Point };
// How a row is shown: not at all, two to a column, as a large card, or by a template of its own.
enum class ShopTypes { None, Small, Normal, Unique };
// Rows that are only sold while their offer runs.
enum class ShopVariety { Ordinary, SpecialOffer, CashbackPromo };
// What a price is paid with: the phone's store, coins or reward points.
enum class ShopCurrency { real, money, point };

// One thing that can be bought.
struct ShopDataRow {
  std::string Id;  // also its product in the phone's store
  std::string Name;
  float Price = 0;
  ShopCurrency Currency = ShopCurrency::real;
  std::vector<std::string> Items;  // reward texts
  ShopCategories Category = ShopCategories::Special;
  ShopTypes Type = ShopTypes::Normal;

  // --- When it is sold. Times are minutes; 0 means no limit.
  int RestockCooldown = 0;
  int Duration = 0;
  std::vector<std::string> Requirement = {};
  bool ShowInShop = true;
  int PurchasedLimit = -1;  // below 1 for any number

  // --- What it promises besides
  bool NoAds = false;
  int Sale = 0;                     // per cent off
  int ExtraValue = 0;               // per cent more
  float Value = 0;                  // its worth before the discount, in dollars
  std::string ValueReference = {};  // the row whose price is shown as the one before

  // --- Looks
  std::string ReferenceSprite = {};  // its picture, if not the one named like it
  std::string SpecialTemplate = {};
  std::string DescriptionText = {};  // a key; it stands in place of the items

  ShopVariety Variety = ShopVariety::Ordinary;
  std::string CashbackFrom = {};  // the purchase that opens this offer
  std::string Sticker = {};       // keys of texts
  std::string PurpleTag = {};
  bool IsBundleVariant = false;  // sold instead of other bundles on some platforms

  bool Has(std::string_view part) const { return Id.find(part) != Id.npos; }
  const std::string& Picture() const { return ReferenceSprite.empty() ? Id : ReferenceSprite; }
  // As it stands in a sentence: "a bag of gems".
  std::string LocalizedName() const;
};
