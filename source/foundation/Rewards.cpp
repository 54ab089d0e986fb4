/*
 * Gives rewards, takes prices and looks up balances, keeping no state of its own. Each item goes
 * to the functions that Stock::Of holds for its type; a kind may lack one, so each is tested
 * before it is called. Giving runs in list order: read the balance, add, report. The display, if
 * asked for, comes after the whole list. The last functions turn rewards into amounts by name and
 * into paths in the cloud's record.
 */
#include "foundation/Rewards.h"

#include <algorithm>
#include <stdexcept>

#include "engine/EnumNames.h"
#include "foundation/BalanceReport.h"
#include "foundation/BoosterNames.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Stock.h"
#include "foundation/Utilities.h"

namespace {

using Utilities::RewardTags;

// What the player sees: the icon and how much.
std::string Gain(const RegularData& reward) {
  const std::string icon = "+" + Utilities::GetIcon(reward.texture);
  if (IsPeriod(reward.type)) return icon + Utilities::GetDurationText(reward.amount);
  const Stock& stock = Stock::Of(reward.type);
  // A kind without an add function and a silent one give an empty text; when that is the only
  // reward, ShowGain returns without showing anything.
  return stock.add && !stock.isSilent ? icon + Utilities::AddCommas(reward.amount) : "";
}

// What reports call it: "Money", "Amulet_DoubleDrill", "InfiniteBomb_Minutes".
std::string KindForReports(const RegularData& reward) {
  std::string kind(EnumName(reward.type));
  // The type alone would put all boosters under one name, so `idx` picks the name and must be a
  // valid place in boosterNames.
  if (reward.type == RegularType::Amulet)
    kind += "_" + Utilities::RemoveSpacesAndAposthropes(boosterNames.at(reward.idx));
  if (IsPeriod(reward.type)) kind += "_Minutes";
  return kind;
}

std::string CollectionType(const RewardTags& tags, int index) {
  // `index` is the place in the list given to AddRegular. With `fromAdverts` {1} and the type
  // "ads_reward_chest", reward 1 keeps that type and reward 0 is reported as "reward_chest".
  const bool isFromAdvert = tags.fromAdverts.empty() || std::find(tags.fromAdverts.begin(), tags.fromAdverts.end(),
                                                                  index) != tags.fromAdverts.end();
  return isFromAdvert ? tags.freeCollectionType : Utilities::Replace(tags.freeCollectionType, "ads_reward", "reward");
}

void Report(const RegularData& reward, int index, double balanceBefore, const RewardTags& tags) {
  const BalanceReport report{.currency = KindForReports(reward),
                             .before = balanceBefore,
                             .level = SaveManager::publicData().currentLevelPlayed,
                             .earned = reward.amount,
                             .price = tags.price};
  report.SendCollection(CollectionType(tags, index));
  report.SendAction(tags.actionType);
}

}  // namespace

void Utilities::AddRegular(const std::vector<RegularData>& rewards, bool useAnim, Vector2 worldPosition,
                           const RewardTags& tags) {
  if (!rewards.empty()) RecordMirror::NoteDeed();  // endless lives show in no balance
  for (std::size_t i = 0; i < rewards.size(); ++i) {
    // Read anew for each reward and before its add: two rewards of 50 on top of 100 money report
    // 100 and then 150 as the balance before.
    const double balanceBefore = GetRegularOwned(rewards[i]);
    if (const auto& add = Stock::Of(rewards[i].type).add) add(rewards[i]);
    Report(rewards[i], static_cast<int>(i), balanceBefore, tags);
  }
  if (useAnim) ShowGain(rewards, worldPosition);
}

void Utilities::ShowGain(const std::vector<RegularData>& rewards, Vector2 worldPosition) {
  std::string gains;
  for (std::size_t i = 0; i < rewards.size(); ++i) gains += (i > 0 ? "\n" : "") + Gain(rewards[i]);
  if (gains.empty()) return;
  outside->showGain(gains, worldPosition);
  for (const RegularData& reward : rewards)
    if (const auto& fly = Stock::Of(reward.type).flyToCounter) fly(reward, worldPosition);
}

void Utilities::AddRegular(const RegularData& reward, bool useAnim, const std::string& freeCollectionType) {
  AddRegular(std::vector{reward}, useAnim, {}, {.freeCollectionType = freeCollectionType});
}

void Utilities::SubtractRegular(const std::vector<RegularData>& prices, const std::string& actionType) {
  for (const RegularData& price : prices) SubtractRegular(price, actionType);
}

void Utilities::SubtractRegular(const RegularData& price, const std::string& actionType) {
  // A kind that can't be paid with is passed over, and the caller gets no sign of it.
  if (const auto& subtract = Stock::Of(price.type).subtract) subtract(price, actionType);
}

double Utilities::GetRegularOwned(const RegularData& reward) {
  const auto& owned = Stock::Of(reward.type).owned;
  return owned ? owned(reward) : -1;
}

OrderedMap<std::string, int> Utilities::RegularDataToDictionary(const std::vector<RegularData>& rewards) {
  OrderedMap<std::string, int> amounts;
  for (const RegularData& reward : rewards) {
    // Names must differ even between types. Utilities::Merge joins only rewards of one type and
    // name, so two types that share a name still throw here.
    if (amounts.contains(reward.name)) throw std::invalid_argument("Two rewards are named " + reward.name);
    amounts[reward.name] = reward.amount;
  }
  return amounts;
}

OrderedMap<std::string, int> Utilities::RegularDataToDictionary(const RegularData& reward) {
  return {{reward.name, reward.amount}};
}

std::vector<std::string> Utilities::GetBackendDbPathList(const std::vector<RegularData>& rewards) {
  const std::string root = "users/$uid/private/";
  std::vector<std::string> paths;
  // Places don't match those in `rewards`: lives add two paths, kinds without a case add none, and
  // a kind that comes twice repeats its path.
  for (const RegularData& reward : rewards) switch (reward.type) {
      case RegularType::Money: paths.push_back(root + "e"); break;
      case RegularType::Gem: paths.push_back(root + "f"); break;
      case RegularType::Amulet: paths.push_back(root + "y/" + std::to_string(reward.idx)); break;
      case RegularType::Lives: paths.insert(paths.end(), {root + "af", root + "ag"}); break;
      case RegularType::InfiniteLife: paths.push_back(root + "ak"); break;
      case RegularType::SeasonalCurrency: paths.push_back(root + "cd"); break;
      default: break;
    }
  return paths;
}
