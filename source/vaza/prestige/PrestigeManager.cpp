/*
 * Builds the tiers of gifts per room from PrestigeRewardData and answers whether something can be
 * claimed. InitReward has to run before CanClaimReward, because it also makes space in the save
 * for the claimed flags that CanClaimReward indexes without a check. Points live in the save, one
 * count per room: RepairPoints recounts them from the furniture bought, and SetValue writes those
 * of the current room.
 */
#include "vaza/prestige/PrestigeManager.h"

#include <algorithm>
#include <iterator>

#include "backend/config/ABTestManager.h"
#include "engine/Classes.h"
#include "foundation/SaveManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/prestige/PrestigeRewardData.h"

template struct Registered<PrestigeManager>;

PrestigeManager& Prestige() { return *Core::Instance()->prestigeManager; }

namespace {

// Returns a reference even for an unknown room: one empty static value per type outlives the call.
template <class Value>
const Value& FindOrNone(const std::map<int, Value>& values, int room) {
  static const Value none;
  const auto found = values.find(room);
  return found == values.end() ? none : found->second;
}

}  // namespace

void PrestigeManager::InitReward() {
  rewardsAndRequirements.clear();
  auto& claimed = SaveManager::privateData().prestigeRewardClaimed;
  for (const PrestigeRewardDataRow& row : PrestigeRewardData::Instance().Rows) {
    if (row.Room < 0 || row.No < 1) continue;
    // The entry is made if missing and is empty only at the room's first valid row, so only that
    // row can set the prize for all looks.
    std::vector<RoomRewardAndRequirement>& tiers = rewardsAndRequirements[row.Room];
    // A room keeps the prize that it promised first.
    if (tiers.empty() && !row.RewardAllDecorVariant.empty())
      allDecorVariantRewards.try_emplace(row.Room, row.RewardAllDecorVariant);
    tiers.push_back({row.No, row.Prestige, row.Reward});
    // Grows, never shrinks: room 3 with No 5 needs at least four lists and five flags in the
    // fourth, and flags already saved stay.
    claimed.resize(std::max<std::size_t>(claimed.size(), row.Room + 1));
    claimed[row.Room].resize(std::max<std::size_t>(claimed[row.Room].size(), row.No));
  }
  RepairPoints();
  const ABTestManager* experiments = Core::Instance()->abTestManager.get();
  if (experiments && experiments->GetValue(Constants::AB_PRESTIGE_ROOM_1, 0) == 1) UpdateRewardABTest();
}

void PrestigeManager::RepairPoints() {
  std::vector<int>& points = SaveManager::privateData().prestigePoint;
  // Kept to compare, so that an unchanged count causes no save.
  const std::vector<int> before = points;
  for (int room = 0; room < std::min<int>(std::ssize(points), SaveManager::AvailableRoomCount()); ++room)
    if (!DecorData::Instance().Rows(room).empty()) points[room] = DecorManager().GetCategoryDecorBoughtCount(room);
  if (points != before) SaveManager::SaveGame();
}

// The first room gives the gifts of the second one, for its own points.
void PrestigeManager::UpdateRewardABTest() {
  std::vector<RoomRewardAndRequirement>& first = rewardsAndRequirements[0];
  const std::vector<RoomRewardAndRequirement>& second = rewardsAndRequirements[1];
  // The points required stay those of the first room. With 5 tiers against 7, the five are changed
  // and the other two ignored.
  for (std::size_t i = 0; i < std::min(first.size(), second.size()); ++i) first[i].rewards = second[i].rewards;
}

// --- Gifts

const std::vector<PrestigeManager::RoomRewardAndRequirement>& PrestigeManager::Tiers(int room) const {
  return FindOrNone(rewardsAndRequirements, room);
}
const std::vector<std::string>& PrestigeManager::AllDecorVariantReward(int room) const {
  return FindOrNone(allDecorVariantRewards, room);
}

bool PrestigeManager::CanClaimReward() const {
  const int room = CurrentRoom();
  const std::vector<RoomRewardAndRequirement>& tiers = Tiers(room);
  const bool hasGift = std::any_of(tiers.begin(), tiers.end(), [&](const RoomRewardAndRequirement& tier) {
    // Tiers count from 1 and flags from 0, so tier 1 looks at flag 0.
    return !SaveManager::privateData().prestigeRewardClaimed[room][tier.no - 1] && GetValue(room) >= tier.reqPoint;
  });
  const std::vector<bool>& prizes = SaveManager::privateData().allDecorPrestigeClaimed;
  return hasGift || (!AllDecorVariantReward(room).empty() && room < std::ssize(prizes) && !prizes[room] &&
                     CheckBoughtAllDecorVariant(room));
}

bool PrestigeManager::CheckBoughtAllDecorVariant(int room) const {
  const int forSale = DecorManager().GetVariantsForSale(room);
  // Without the first test a room with nothing for sale would count as complete, as 0 >= 0.
  return forSale > 0 && DecorManager().GetBoughtDecorCount(room) >= forSale;
}

// --- Points

int PrestigeManager::GetMaxPoints(int room) const { return DecorManager().GetTotalCategoryInRoom(room); }

int PrestigeManager::GetValue(int room) const {
  const std::vector<int>& points = SaveManager::privateData().prestigePoint;
  return room >= 0 && room < std::ssize(points) ? points[room] : 0;
}
double PrestigeManager::GetValue() const { return GetValue(CurrentRoom()); }

void PrestigeManager::SetValue(double value) {
  std::vector<int>& points = SaveManager::privateData().prestigePoint;
  // The fraction is cut off, 7.9 becoming 7, and a room beyond the list is ignored. Nothing is
  // saved here.
  if (CurrentRoom() < std::ssize(points)) points[CurrentRoom()] = static_cast<int>(value);
}
