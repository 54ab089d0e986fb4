/*
 * Holds the rules of the fortune wheel: the day's prizes, the draw, the rest between spins and the
 * count for the box. The record in the save is the source of truth; currentRewards is the set on
 * show, which may differ from it during a season. A spin goes from RandomSpinReward to NotePrize
 * to OnSpinComplete, and the prize is given only in the last step, out of the note. The end of the
 * file ties the wheel to the home screen, with a button and a check for a prize that was noted but
 * not yet given.
 */
#include "events/daily/FortuneWheel.h"

#include <algorithm>
#include <array>
#include <exception>
#include <utility>

#include "engine/Clock.h"
#include "engine/Log.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/CooldownManager.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/RewardChance.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorPrices.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

struct Slot {
  const char* item;
  int chance;
};
// The order is that of the slots on the disc, and the chances add up to 100. An index into this
// table is also an index into the day's rewards.
constexpr std::array<Slot, 8> slots{{{"3 gem", 5},
                                     {"30 money", 15},
                                     {"2 booster", 5},
                                     {"20 money", 20},
                                     {"2 gem", 10},
                                     {"1 booster", 10},
                                     {"50 money", 10},
                                     {"5 infinite_life", 25}}};
constexpr int coinsForFinishedRoom = 25;  // more, in each slot with coins

FortuneWheelData& Saved() { return SaveManager::privateData().fortuneWheelData; }

RegularData Read(const std::string& reward) { return Utilities::ParseRegular(reward).at(0); }

std::string Write(int amount, const std::string& name) { return std::to_string(amount) + " " + name; }

// Tells whether a saved text still gives a prize. A text that can't be parsed, or that holds no
// reward at all, ends in an exception here and counts as unreadable.
bool IsReadable(const std::string& reward) {
  try {
    return Read(reward).amount > 0;
  } catch (const std::exception&) {
    return false;
  }
}

// A room without any decor rows doesn't count as finished, whatever FurnitureRules would say of
// it.
int FinishedRooms() {
  const auto& rooms = ClientRoomData::Instance().AllRows();
  return static_cast<int>(std::ranges::count_if(rooms, [](const ClientRoomDataRow& room) {
    return room.RoomType == RoomType::REGULAR && !DecorData::Instance().Rows(room.RoomIdx).empty() &&
           FurnitureRules().IsAllDecorCategoryBought(room.RoomIdx);
  }));
}

// A cheap piece for the player's own room. Nothing before its catalogue is there, or without room for more.
std::string Furniture() {
  constexpr std::size_t fewest = 6;
  constexpr float highestPrice = 35;
  constexpr std::array categories{1, 2, 3, 4, 6, 7};
  const FreeDecorData& catalogue = *FreeDecorData::Instance();
  std::vector<FreeDecorDataRow> pieces;
  for (const auto& [id, row] : catalogue.verifiedData)
    if (row.BuyPrice <= highestPrice && row.Class == "Shop" && std::ranges::count(categories, row.CategoryIdx))
      pieces.push_back(row);
  if (catalogue.verifiedData.size() < fewest || pieces.empty() || !FreeDecorPrices::HasRoom()) return {};
  pieces = catalogue.GetRandomFreeDecorItem(1, pieces);
  // The piece's id follows the first space; FortuneWheelController cuts it out there.
  return pieces.empty() ? "" : "free_decor:1 " + pieces[0].Id();
}

// In a season coins are coupons.
std::string ForSeason(const std::string& reward) {
  constexpr int coinsForCoupon = 10;
  const RegularData read = Read(reward);
  // The division drops the rest: 45 coins become 4 coupons. Other prizes stay as they are.
  return read.type == RegularType::Money ? Write(read.amount / coinsForCoupon, "seasonal_currency") : reward;
}

// Furniture goes to its own catalogue and is neither paid through AddRegular nor tracked as a
// bonus. The first reward in the text decides which way is taken.
void Give(const std::string& reward, Vector2 place) {
  const std::vector<RegularData> won = Utilities::ParseRegular(reward);
  if (won[0].type == RegularType::FreeDecor) return void(FreeDecorData::Instance()->AddFreeDecorItem(reward, true));
  Utilities::AddRegular(won, true, place, {.freeCollectionType = "fortune_wheel_ads_reward"});
  LoyaltyFunctions::TrackBonus("fortune_wheel", won, won);
}

void TellWheel(EventBusData::FortuneWheelRewardData2 today) {
  FortuneWheel::Instance().OnLanguageChanged(std::move(today.rewardsStr));
}

}  // namespace

// The prizes are loaded at the first use, so callers never have to set the wheel up.
FortuneWheel& FortuneWheel::Instance() {
  auto& wheel = OneARun<FortuneWheel>();
  if (wheel.currentRewards.empty()) wheel.TakeTodaysRewards();
  return wheel;
}

// --- The prizes

void FortuneWheel::TakeTodaysRewards() {
  EventBus::Instance().Subscribe<&TellWheel>(EventBusType::LOCALIZE_FORTUNE_WHEEL_REWARD);
  const std::vector<std::string>& saved = Saved().todayRewards;
  // The saved set is taken whole or not at all: one unreadable prize, or a number other than
  // eight, brings a new set.
  if (saved.size() == slots.size() && std::ranges::all_of(saved, IsReadable)) return void(currentRewards = saved);
  Log::Debug("Generate New Fortune Reward!!!");
  GenerateNewRewards();
}

// Builds and saves a set in the order of the table. Coins grow with the finished rooms: with three
// of them, "30 money" becomes 30 + 3 * 25 = 105.
void FortuneWheel::GenerateNewRewards() {
  constexpr std::size_t furnitureSlot = 2;
  currentRewards.clear();
  for (const Slot& slot : slots) {
    // The size so far is the index of the slot being filled. When no furniture can be had, this
    // slot keeps the prize from the table.
    const std::string furniture = currentRewards.size() == furnitureSlot ? Furniture() : "";
    if (!furniture.empty()) {
      currentRewards.push_back(furniture);
      continue;
    }
    const RegularData reward = Read(slot.item);
    const int bonus = reward.type == RegularType::Money ? coinsForFinishedRoom * FinishedRooms() : 0;
    currentRewards.push_back(Write(reward.amount + bonus, reward.texture));
  }
  Saved().todayRewards = currentRewards;
  SaveManager::SaveGame();
}

// The chances belong to the slots and not to the prizes: furniture comes up as often as the prize
// it replaces.
int FortuneWheel::RandomSpinReward() {
  std::vector<int> chances;
  for (const Slot& slot : slots) chances.push_back(slot.chance);
  return RewardChance::Draw(chances);
}

// --- Spins

void FortuneWheel::NotePrize(const std::string& reward) {
  Saved().won = reward;
  SaveManager::SaveGame();
}

// Also called without a window, for a prize left from an earlier visit; then too the spin counts
// for the box and the rest starts now.
void FortuneWheel::OnSpinComplete(Vector2 place) {
  const SaveManager::Together together;
  // The note is cleared as it is read, so the same prize can't be given twice.
  if (const std::string won = std::exchange(Saved().won, ""); IsReadable(won)) Give(won, place);
  // A full box takes no more: the count stays at the target until ClaimWheelBox.
  if (!BoxCanClaim()) ++Saved().claimCount;
  Saved().SetLastSpin(Clock::LocalNow());
  hasWatchedAds = false;
  SaveManager::SaveGame();
}

// A last spin that lies ahead was noted before the clock was put back: it doesn't count.
double FortuneWheel::GetNextSpinTime() const {
  const double passed = Clock::LocalNow() - Saved().LastSpin();
  // Four minutes after a spin 600 - 240 = 360 seconds are left. Once the rest is over the result
  // is negative, which callers take as ready.
  return passed < 0 ? 0 : SPIN_COOLDOWN * 60 - passed;
}

// --- The box

int FortuneWheel::CurrentClaimCount() const { return Saved().claimCount; }

std::vector<RegularData> FortuneWheel::RandomBoxReward() {
  std::vector<RewardChance::PairList> box{{{"3 gem", "4 gem", "5 gem"}, {3, 3, 1}}};
  return RewardChance::GenerateRewards(box);
}

// Only empties the box. Its gems are given by FortuneBox::PayOut, which saves both together.
void FortuneWheel::ClaimWheelBox() {
  Saved().claimCount = 0;
  SaveManager::SaveGame();
}

// --- Its window

void FortuneWheel::ShowSpinWheel() {
  // Starts from the saved set, which stays in coins, so that coins are on show again once a season
  // has ended.
  currentRewards = Saved().todayRewards;
  if (Season().isActive()) std::ranges::transform(currentRewards, currentRewards.begin(), ForSeason);
  Windows().ShowWindow("Decor/WFortuneWheel");
}

// --- At home

namespace {

// Each spin costs a film. While one runs nobody asks for the next: that would end it.
bool CanPayForSpin() {
  return FortuneWheel::Instance().hasWatchedAds ||
         (!*WrapperClass::isWatchingAds && WrapperClass::AdsAvailableCount(AdsTarget::SpinWheel) > 0 &&
          WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::SpinWheel));
}

HomeButton::Label WhenToSpin() {
  const FortuneWheel& wheel = FortuneWheel::Instance();
  // A full box comes before the rest of the wheel: it asks for a tap even while the time still
  // runs. If the wheel has rested but no film can be had, the label still says "Spin", in the
  // plain tone.
  if (wheel.BoxCanClaim() || wheel.WheelCooldownIsOver()) {
    const bool isReady = wheel.BoxCanClaim() || CanPayForSpin();
    return {outside->translate("spin", "Spin"), isReady ? HomeButton::Tone::Ready : HomeButton::Tone::Plain};
  }
  return CooldownManager::GetCooldownTextFromTimeLeft(wheel.GetNextSpinTime());
}

const HomeButton wheelButton({.name = "Wheel",
                              .place = HomeButton::Left,
                              .order = 30,
                              .icon = "fortune_wheel",
                              .tap = [] { FortuneWheel::Instance().ShowSpinWheel(); },
                              .label = &WhenToSpin,
                              .opensAt = FortuneWheel::levelToUnlock,
                              .title = "fortune_wheel"});

void GiveLeftPrize() {
  if (!Saved().won.empty()) FortuneWheel::Instance().OnSpinComplete();
}
const HomePopUp leftPrize("wheel", &GiveLeftPrize);

}  // namespace
