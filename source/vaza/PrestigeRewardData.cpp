/*
 * Holds the prestige rewards in one shared instance: Init loads the table into its rows, and
 * Describe ties column names to fields, with RewardV2 filling Reward.
 */
#include "vaza/PrestigeRewardData.h"

#include "engine/Fields.h"
#include "engine/RunState.h"
#include "foundation/DataTable.h"

namespace {
RunState<PrestigeRewardData> instance;
}

void PrestigeRewardDataRow::Describe(Fields& f) {
  f("No", No)("Room", Room)("Prestige", Prestige)("RewardV2", Reward);
  f("RewardAllDecorVariantV2", RewardAllDecorVariant);
}

PrestigeRewardData& PrestigeRewardData::Instance() { return *instance; }
void PrestigeRewardData::Init() { DataTable::Load("DecorScene/data/prestige_reward_data", Rows); }
