#pragma once

#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/DateTime.h"
#include "foundation/EventRecords.h"

struct SeasonalData {
  std::string spriteName;  // of the season's coupon
  DateTime startDate;
  DateTime endDate;
};

// The running season with its own currency and rooms. There is none yet.
class SeasonalManager final : public Component {
 public:
  static constexpr int MONDAY_FUNDAY_REWARD = 5;

  static constexpr int STAR_BOX_REWARD = 10;

  void Init(Callback<bool> onComplete) { onComplete(true); }
  // From what came with the game.
  void InitDataFromLocal(Callback<bool> onComplete) { onComplete(true); }
  bool initialized = false;
  int version = 0;
  bool isFirstTimeFetchVersion = true;

  bool hasUnlocked = false;
  bool isLastThreeDays = false;
  bool shouldShowAnnouncement = false;
  bool hasShowAnnouncement = false;
  double TimeLeft() const { return 0; }  // seconds to the end
  bool isActive = false;
  bool isAnySeasonAvailable = false;
  const SeasonalData* seasonalData = nullptr;
  SeasonalType currentSeasonType = SeasonalType::Christmas;

  void AddRewardToEvents() {}
  void RemoveRewardFromEvents() {}
  void AddVoucherFromDestroyedBooster() {}
  bool TryClaimReward(std::string_view /*name*/, bool /*useAnim*/) { return false; }
  void UpdateVoucherUI() {}
};
