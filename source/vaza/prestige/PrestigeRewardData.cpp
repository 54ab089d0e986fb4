/*
 * Binds the columns of the prestige table to the fields of a row, the rewards to their V2 columns,
 * and loads the rows into one shared instance.
 */
#include "vaza/prestige/PrestigeRewardData.h"

#include "engine/Fields.h"
#include "engine/RunState.h"
#include "foundation/DataTable.h"

void PrestigeRewardDataRow::Describe(Fields& f) {
  f("No", No)("Room", Room)("Prestige", Prestige)("RewardV2", Reward);
  f("RewardAllDecorVariantV2", RewardAllDecorVariant);
}

PrestigeRewardData& PrestigeRewardData::Instance() { return OneARun<PrestigeRewardData>(); }
void PrestigeRewardData::Init() { DataTable::Load("DecorScene/data/prestige_reward_data", Rows); }
