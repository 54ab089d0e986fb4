#pragma once

#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "foundation/EventRecords.h"

struct SeasonalData {
  std::string spriteName;  // of the season's coupon
};

// The running season with its own currency and rooms. There is none yet.
class SeasonalManager final : public Component {
 public:
  static constexpr int MONDAY_FUNDAY_REWARD = 5;

  void Init(Callback<bool> onComplete) { onComplete(true); }

  bool isActive = false;
  bool isAnySeasonAvailable = false;
  const SeasonalData* seasonalData = nullptr;
  SeasonalType currentSeasonType = SeasonalType::Christmas;

  void AddVoucherFromDestroyedBooster() {}
  bool TryClaimReward(std::string_view /*name*/, bool /*useAnim*/) { return false; }
  void UpdateVoucherUI() {}
};
