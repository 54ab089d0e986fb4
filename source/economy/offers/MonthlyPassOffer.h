#pragma once

#include "engine/RunState.h"
#include "foundation/EventBusData.h"

class IAPManager;
struct ShopDataRow;

// The monthly pass: gems on each of thirty days, and no ads meanwhile. It is on sale for a day, rests and
// comes back, but never beside a special offer and not while the last one still runs.
class MonthlyPassOffer {
 public:
  static MonthlyPassOffer& Instance() { return OneARun<MonthlyPassOffer>(); }
  void Init(IAPManager& purchases);

  bool IsActive() const { return isActive; }
  // It was another player's.
  void Forget() { isActive = false; }
  // Starts the sale, if it is time for it.
  void CheckForOfferToActivate();
  // Seconds. With 0 the sale is over.
  double GetOfferTimeLeft();
  static const ShopDataRow& GetDataRow();

 private:
  void ValidateOffer();
  void BoughtOffer();
  static void OnBought(EventBusData::DailyRewardData pass);

  bool isActive = false;
};
