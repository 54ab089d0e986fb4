// How pieces are given to the player.

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "engine/Log.h"
#include "engine/Random.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/SaveManager.h"
#include "foundation/Stock.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/WClaimFreeDecor.h"
#include "freedecor/contest/VotingService.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomePopUp.h"

namespace {

std::vector<FreeDecorSaveData>& Owned() { return SaveManager::privateData().freeDecorSaveDatas; }

bool IsFreeDecor(const std::string& reward) { return reward.find("free_decor") != reward.npos; }

}  // namespace

// --- What a reward text asks for

struct FreeDecorData::Order {
  int count = 0;
  // If set, the price limits below stay at -1.
  std::string id;  // of a certain piece
  // Counted from 0; -1 means no limit, as for the prices.
  int tier = -1;
  int highest = -1, lowest = -1;  // price
  bool isEvent = false;

  explicit Order(const std::string& reward);

 private:
  // The number behind a marker of "free_decor_max_25".
  static int NumberAfter(const std::string& head, std::string_view marker);
};

int FreeDecorData::Order::NumberAfter(const std::string& head, std::string_view marker) {
  // In "free_decor_max_25" the marker "_max_" leaves "25" to be read. A missing marker gives -1.
  const std::size_t place = head.find(marker);
  return place == head.npos ? -1 : Utilities::ParseNumber(std::string_view(head).substr(place + marker.size()));
}

FreeDecorData::Order::Order(const std::string& reward) {
  // "free_decor_max_25:2" asks for two pieces up to 25, "free_decor:1 3-2" for the piece 3-2 once.
  // A text without a colon throws at at(1), which CanGetFreeDecor turns into a no.
  const std::vector<std::string> parts = Utilities::Split(reward, ":");
  const std::vector<std::string> amount = Utilities::Split(parts.at(1), " ");
  count = Utilities::ParseNumber(amount[0]);
  isEvent = reward.find("event") != reward.npos;
  if (amount.size() > 1) {
    id = amount[1];
    return;
  }
  tier = NumberAfter(parts[0], "_tier_");
  highest = NumberAfter(parts[0], "_max_");
  lowest = NumberAfter(parts[0], "_min_");
}

// --- What it can be

namespace {

// Both ends belong to the band.
struct Prices {
  int low, high;
};

// The first band reaches up to 80, each other is 70 wide. The dearest piece says how many there are.
Prices BandOf(int tier, float dearest) {
  constexpr int base = 80, step = 70;
  const int bands = (static_cast<int>(dearest) + step - 1) / step;
  if (tier >= bands) throw std::out_of_range("there is no band " + std::to_string(tier));
  // Tier 0 is 0 to 80, tier 1 is 81 to 150, tier 2 is 151 to 220.
  return {tier == 0 ? 0 : base + step * (tier - 1) + 1, base + step * tier};
}

}  // namespace

// A price that nothing has leaves the whole catalogue to choose from.
std::vector<FreeDecorDataRow> FreeDecorData::Choice(const Order& order) const {
  // A certain piece skips the filters for sale, price and contest. An unknown id gives an empty
  // choice.
  if (!order.id.empty()) {
    const FreeDecorDataRow* piece = Find(order.id);
    return piece ? std::vector{*piece} : std::vector<FreeDecorDataRow>();
  }
  std::vector<FreeDecorDataRow> all, fitting;
  float dearest = 0;
  for (const auto& [id, row] : verifiedData) {
    all.push_back(row);
    // Only plain shop pieces count, so that a dear exclusive or contest piece doesn't stretch the
    // range.
    if (row.Class == "Shop") dearest = std::max(dearest, row.BuyPrice);
  }
  // One limit is used: a tier goes before a maximum, a maximum before a minimum. "_max_25" means 0
  // to 25, "_min_50" means 50 up to the dearest shop piece.
  const Prices prices = order.tier >= 0      ? BandOf(order.tier, dearest)
                        : order.highest >= 0 ? Prices{0, order.highest}
                                             : Prices{std::max(order.lowest, 0), static_cast<int>(dearest)};
  std::ranges::copy_if(all, std::back_inserter(fitting), [&](const FreeDecorDataRow& row) {
    return row.Class == "Shop" && row.BuyPrice >= prices.low && row.BuyPrice <= prices.high;
  });
  // Without a limit the whole list is passed on, because fitting has lost the pieces whose class
  // also names a contest.
  const bool hasLimit = order.tier >= 0 || order.highest >= 0 || order.lowest >= 0;
  return ForSale(hasLimit && !fitting.empty() ? fitting : all, SaveManager::privateData().currentVotingId,
                 !order.isEvent);
}

namespace {

bool IsWished(const FreeDecorDataRow& piece) {
  // Without a visible contest nothing is wished for. With one, meeting a single requirement is
  // enough.
  const VotingSetting* contest = VotingService::Instance()->Visible();
  return contest &&
         std::ranges::any_of(contest->requirements, [&](const VotingRequirement& wish) { return wish.IsMetBy(piece); });
}

}  // namespace

// When no piece names the contest, those that its client wishes for belong to it.
std::vector<FreeDecorDataRow> FreeDecorData::ForSale(const std::vector<FreeDecorDataRow>& rows,
                                                     const std::string& contest, bool exclude) {
  std::vector<FreeDecorDataRow> forSale, wanted, wished;
  for (const FreeDecorDataRow& row : rows) {
    if (!row.IsForSale()) continue;
    forSale.push_back(row);
    // With exclude the pieces that don't name the contest are wanted, without it those that do. If
    // no contest is given, every piece for sale is wanted.
    if (contest.empty() || (row.Class.find(contest) == row.Class.npos) == exclude) wanted.push_back(row);
    if (IsWished(row)) wished.push_back(row);
  }
  // The result is empty only if none of the rows is for sale; otherwise a wider list steps in for
  // an empty one.
  return !wanted.empty() ? wanted : !wished.empty() ? wished : forSale;
}

std::vector<FreeDecorDataRow> FreeDecorData::GetRandomFreeDecorItem(int count, std::vector<FreeDecorDataRow> candidates,
                                                                    const std::string& contest, bool exclude) const {
  // An empty list of candidates stands for the whole verified catalogue.
  if (candidates.empty())
    for (const auto& [id, row] : verifiedData) candidates.push_back(row);
  std::vector<FreeDecorDataRow> left = ForSale(candidates, contest, exclude);
  Random::Shuffle(left);
  // A negative count returns everything, shuffled. Unlike in Choose, no row is drawn twice.
  if (count >= 0 && count < std::ssize(left)) left.resize(count);
  return left;
}

bool FreeDecorData::CanGetFreeDecor(const std::string& reward, std::vector<FreeDecorDataRow>* pieces) const {
  if (verifiedData.empty()) return false;  // it comes with the first visit to the own room
  // Reading the text can throw, and so can a tier beyond the last band. Both end as a no with a
  // warning.
  try {
    const Order order(reward);
    std::vector<FreeDecorDataRow> choice = Choice(order);
    if (!IsFreeDecor(reward) || order.count <= 0 || choice.empty()) return false;
    if (!pieces) return true;
    // The caller gets different pieces, perhaps fewer than asked for. They are only a sample:
    // AddFreeDecorItem draws anew.
    Random::Shuffle(choice);
    choice.resize(std::min<std::size_t>(choice.size(), order.count));
    *pieces = std::move(choice);
    return true;
  } catch (const std::exception& fault) {
    Log::Warning(std::string("[FreeDecorData] CanGetFreeDecor Exception : ") + fault.what());
    return false;
  }
}

bool FreeDecorData::CanGiveAll(const std::vector<std::string>& rewards) {
  // Rewards of other kinds don't stand in the way here.
  return std::ranges::all_of(
      rewards, [](const std::string& reward) { return !IsFreeDecor(reward) || Instance()->CanGetFreeDecor(reward); });
}

// --- Giving

// Whoever gives rewards gives these, too.
void FreeDecorData::OnSingletonCreated() {
  Stock& furniture = Stock::Of(RegularType::FreeDecor);
  furniture.isSilent = true;
  furniture.add = [](const RegularData& reward) {
    // Rewards of the same kind were added up.
    std::string text = reward.name;
    // Only the number between the colon and the next space is replaced: with an amount of 3,
    // "free_decor:1 3-2" becomes "free_decor:3 3-2". Without a space, replace stops at the end of
    // the text.
    const std::size_t amount = text.find(':') + 1;
    text.replace(amount, text.find(' ', amount) - amount, std::to_string(reward.amount));
    Instance()->AddFreeDecorItem(text, true);
  };
}

// A piece may come twice.
std::vector<FreeDecorDataRow> FreeDecorData::Choose(const Order& order) const {
  const std::vector<FreeDecorDataRow> choice = Choice(order);
  std::vector<FreeDecorDataRow> chosen;
  // An empty choice ends the loop before anything is drawn from it.
  for (int i = 0; i < order.count && !choice.empty(); ++i) chosen.push_back(Random::Choice(choice));
  return chosen;
}

std::vector<FreeDecorDataRow> FreeDecorData::AddFreeDecorItem(const std::string& reward, bool useRewardWindow) {
  return AddFreeDecorItem(std::vector{reward}, useRewardWindow);
}

std::vector<FreeDecorDataRow> FreeDecorData::AddFreeDecorItem(const std::vector<std::string>& rewards,
                                                              bool useRewardWindow, const std::string& title,
                                                              const std::string& desc) {
  std::vector<FreeDecorDataRow> given;
  for (const std::string& reward : rewards) {
    // While room 0 is not there, a reward that can't be given is saved as owed, and GiveOwed tries
    // it later. Once the room is there, such a reward is only logged.
    if (CanGetFreeDecor(reward)) {
      for (FreeDecorDataRow& row : Choose(Order(reward))) given.push_back(std::move(row));
    } else if (!IsRoomThere(0)) {
      SaveManager::privateData().owedFurniture.push_back(reward);
      SaveManager::SaveGame();
    } else {
      Log::Error("[FreeDecorData] " + reward + " can't be given");
    }
  }
  if (given.empty()) return given;
  // The pieces are recorded and saved before the window opens, so they don't depend on the player
  // closing it.
  for (const FreeDecorDataRow& row : given) CreateNewDecor(row);
  RecordMirror::NoteChange(&Owned(), RecordMirror::Deed::Small);  // whoever won them would hardly miss them
  SaveManager::SaveGame();
  if (useRewardWindow)
    Windows().ShowWindow("AllScene/WClaimFreeDecor",
                         WClaimFreeDecorData{.title = title, .desc = desc, .rewardList = given});
  return given;
}

// What was given before its catalogue was there.
static void GiveOwed() {
  FreeDecorData& catalogue = *FreeDecorData::Instance();
  std::vector<std::string>& owed = SaveManager::privateData().owedFurniture;
  // The list is emptied first, because AddFreeDecorItem may append to that same list while it goes
  // through the rewards.
  if (!owed.empty() && !catalogue.verifiedData.empty()) catalogue.AddFreeDecorItem(std::exchange(owed, {}), true);
}
static const HomePopUp owedFurniture("owed furniture", &GiveOwed);

std::vector<FreeDecorData::FreeDecorReward> FreeDecorData::ParseFreeDecorReward(
    const std::vector<std::string>& rewards) {
  std::vector<FreeDecorReward> shown;
  // One text can hold several rewards: "free_decor:2|free_decor:1 3-2" gives two cards, the second
  // with category 3 and variant 2.
  for (const std::string& text : rewards)
    for (const std::string& reward : Utilities::Split(text, "|")) {
      if (!IsFreeDecor(reward)) continue;
      const Order order(reward);
      FreeDecorReward& card = shown.emplace_back(FreeDecorReward{.amount = order.count, .isEventDecor = order.isEvent});
      // A card for a random piece keeps its default indices.
      if (order.id.empty()) continue;
      const std::vector<std::string> numbers = Utilities::Split(order.id, "-");
      card.categoryIdx = Utilities::ParseNumber(numbers.at(0));
      card.variantIdx = Utilities::ParseNumber(numbers.at(1));
    }
  return shown;
}

// --- What the player owns

FreeDecorSaveData* FreeDecorData::FindOwned(const std::string& uniqueId) {
  // The pointer leads into the player's list, so it must not be kept while pieces are added or
  // removed.
  const auto piece = std::ranges::find(Owned(), uniqueId, &FreeDecorSaveData::uniqueId);
  return piece == Owned().end() ? nullptr : &*piece;
}

std::string FreeDecorData::CreateNewDecor(const FreeDecorDataRow& row) {
  std::string id;
  // Takes the lowest free number: with "3-2_0" and "3-2_1" owned, the next is "3-2_2". The empty
  // id only gets the loop started.
  for (int number = 0; id.empty() || FindOwned(id); ++number) id = row.Id() + "_" + std::to_string(number);
  Owned().push_back({.uniqueId = id,
                     .categoryIdx = row.CategoryIdx,
                     .variantIdx = row.VariantIdx,
                     .freeDecorRoom = SaveManager::publicData().currentRoomFreeDecor,
                     .dateBought = outside->now()});
  return id;
}

int FreeDecorData::CountPlaced(int room) {
  return static_cast<int>(std::ranges::count_if(
      Owned(), [room](const auto& piece) { return piece.hasPlaced && piece.freeDecorRoom == room; }));
}

void FreeDecorData::StoreAllContestDecorItem() {
  // Becomes true only if a piece was really standing in a room above 0. The pieces stay owned and
  // keep their room; without any change nothing is saved.
  bool hasAny = false;
  for (FreeDecorSaveData& piece : Owned())
    if (piece.freeDecorRoom > 0) hasAny |= std::exchange(piece.hasPlaced, false);
  if (!hasAny) return;
  RecordMirror::NoteChange(&Owned(), RecordMirror::Deed::None);  // nobody has moved them
  SaveManager::SaveGame();
}
