/*
 * Lists the fields of the data that bus events carry, each under its member's full name rather
 * than the single letters used in the player's record. A member without an entry here stays unseen
 * by whatever goes through Fields.
 */
#include "foundation/EventBusData.h"

#include "engine/Fields.h"

namespace EventBusData {

void CommitIdData::Describe(Fields& f) { f("commitIdStr", commitIdStr); }

void DailyRewardData::Describe(Fields& f) {
  f("shopProductID", shopProductID)("itemId", itemId)("max", max)("reward", reward);
}

void LevelCompleteData::Describe(Fields& f) {
  f("af_level", af_level)("fail_count", fail_count)("level_set", level_set)("move_left", move_left);
}

void PointsManagerAddData::Describe(Fields& f) {
  f("amount", amount)("useAnimation", useAnimation)("fromPosition", fromPosition);
}

void PointsManagerSubstractData::Describe(Fields& f) { f("amount", amount)("useAnimation", useAnimation); }

void FortuneWheelRewardData2::Describe(Fields& f) { f("rewardsStr", rewardsStr); }

}  // namespace EventBusData
