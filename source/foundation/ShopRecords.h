#pragma once

#include <string>
#include <vector>

#include "engine/DateTime.h"

class Fields;

// What the player's record keeps of the shop: one record for each purchase, offer or chest.

struct IAPPurchaseData {
  std::string id;
  DateTime purchaseDate;

  void Describe(Fields& f);
};

struct SpecialOffer {
  std::string offerID;
  DateTime lastShown;
  int boughtCount = 0;

  void Describe(Fields& f);
};

struct TreasureChestOffer {
  std::string offerID;
  DateTime purchaseDate;  // unset until the chest was bought
  int itemCollected = 0;

  void Describe(Fields& f);
};

struct CashbackPromoData {
  std::string id;
  DateTime startDate;

  void Describe(Fields& f);
};

struct BoosterShopProgress {
  std::vector<std::string> IdList;  // the offer in each slot
  std::vector<bool> canBuy;         // for each slot
  DateTime resetDate;

  void Describe(Fields& f);
};

// Something bought that pays out once a day.
struct DailyRewardItem {
  DateTime lastClaim;
  std::string id;
  int count = 0;  // days still to pay
  int max = 0;    // days bought
  std::vector<std::string> reward;

  void Describe(Fields& f);
};
