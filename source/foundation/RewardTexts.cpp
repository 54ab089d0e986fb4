/*
 * Reads reward texts such as "50 money" into RegularData. Bars separate rewards that are all
 * given, and equal ones are merged; commas separate alternatives, of which RewardChance draws one
 * and comes back here with it. Each pass removes one kind of separator, so the calls between the
 * two end. A single text finally reaches ReadOne in lower case, where the order of the branches
 * matters because some look only for a part of the name.
 */
#include "foundation/RewardTexts.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>

#include "engine/Fields.h"
#include "engine/Random.h"
#include "foundation/BoosterNames.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RewardChance.h"
#include "foundation/Utilities.h"

namespace {

using Utilities::Split;
using Utilities::ToLower;

// Rewards whose name is all there is to say about them.
struct Kind {
  std::string_view name;
  RegularType type;
};
// Names are matched whole and have to be in lower case, as ReadOne gets lowered text.
constexpr Kind kinds[] = {
    {"no_ads", RegularType::NoAds},
    {"money", RegularType::Money},
    {"gem", RegularType::Gem},
    {"experience", RegularType::Experience},
    {"exp", RegularType::Experience},
    {"energy", RegularType::Energy},
    {"infinite_life", RegularType::InfiniteLife},
    {"infinite_drill", RegularType::InfiniteDrill},
    {"infinite_bomb", RegularType::InfiniteBomb},
    {"infinite_battery", RegularType::InfiniteBattery},
};

// Takes the amount off a text; what is left is the name.
int TakeAmount(std::string& text, ParseRegularFormat format) {
  if (format == ParseRegularFormat::NormalWithAmountPlus) {
    // "money + 50" gives the name "money" and 50; without a plus, at() throws.
    const std::vector<std::string> parts = Split(text, "+");
    text = types::Trim(parts[0]);
    return Utilities::ParseNumber(types::Trim(parts.at(1)));
  }
  const std::size_t blank = text.find(' ');
  // No amount means 1, and the text stays whole: "money" is one money. So does any text in a
  // format without amounts.
  if (format != ParseRegularFormat::NormalWithAmount || blank == std::string::npos) return 1;
  const int amount = Utilities::ParseNumber(std::string_view(text).substr(0, blank));
  text.erase(0, blank + 1);
  return amount;
}

RegularData Named(RegularType type, int amount, const std::string& name) {
  return {type, amount, Utilities::AddCommas(amount), Utilities::ToTitleCase(name),
          Utilities::TitleCaseToSnakeCase(name)};
}

// "daily_reward '20 gem'": what each day brings stands between the apostrophes.
RegularData DailyReward(int days, const std::string& name) {
  // The text "7 daily_reward '20 gem'" arrives here as 7 days; the part between the apostrophes is
  // "20 gem", and its second word gives name and icon.
  const std::string each = Split(name, "'").at(1);
  RegularData reward = Named(RegularType::DailyReward, days, Split(each, " ").at(1));
  // The cooldown text counts in seconds, and a day has 86400.
  reward.amountString = CooldownManager::GetCooldownTextFromTimeLeft(days * 86400.);
  reward.additionalData = each;
  return reward;
}

// "free_decor_tier_1:2": the catalogue of free furniture reads the whole text. Contests write "15-5 free_decor".
RegularData FreeDecor(std::string text) {
  // "15-5 free_decor" becomes "free_decor:1 15-5", so the line below finds the count 1 after the
  // colon, as it finds 2 in "free_decor_tier_1:2".
  if (text.ends_with(" free_decor")) text = "free_decor:1 " + Split(text, " ")[0];
  const int count = Utilities::ParseNumber(Split(Split(text, ":").at(1), " ")[0]);
  return {RegularType::FreeDecor, count, Utilities::AddCommas(count), text, "furniture"};
}

RegularData Booster(int amount, int idx) {
  // DrawBooster recognises given boosters by this name, so the title case must leave the entries
  // of boosterNames as they are.
  RegularData reward = Named(RegularType::Amulet, amount, boosterNames[idx]);
  reward.idx = idx;
  return reward;
}

// Any booster that wasn't given yet, or any at all when every one was.
int DrawBooster(const std::vector<RegularData>* given) {
  // Without a list of given rewards every booster is a candidate.
  std::vector<int> left;
  for (int idx = 0; idx < static_cast<int>(boosterNames.size()); ++idx)
    if (!given || std::none_of(given->begin(), given->end(),
                               [idx](const RegularData& reward) { return reward.name == boosterNames[idx]; }))
      left.push_back(idx);
  return left.empty() ? Random::Range(0, static_cast<int>(boosterNames.size())) : Random::Choice(left);
}

std::vector<RegularData> ReadOne(const std::string& text, ParseRegularFormat format,
                                 const std::vector<RegularData>* given) {
  // Checked before the amount is taken off, because FreeDecor needs the whole text and the first
  // word may be a pair like "15-5".
  if (text.starts_with("free_decor") || text.ends_with(" free_decor")) return {FreeDecor(text)};
  std::string name = text;
  const int amount = TakeAmount(name, format);

  // Has to precede the searches for parts of names below, since the quoted reward may itself
  // contain "decor".
  if (name.find("daily_reward") != std::string::npos) return {DailyReward(amount, name)};
  for (const Kind& kind : kinds)
    if (kind.name == name) {
      RegularData reward = Named(kind.type, amount, name);
      // The amount stays in minutes; only the shown text becomes a duration.
      if (IsPeriod(kind.type)) reward.amountString = Utilities::GetDurationText(amount);
      return {reward};
    }
  if (name == "lives")
    return {{RegularType::Lives, amount, Utilities::AddCommas(amount), amount > 1 ? "Lives" : "Life", "lives"}};
  if (name == "event_bypass") {
    RegularData reward = Named(RegularType::EventBypass, amount, name);
    reward.texture = "event_bypass_icon";
    return {reward};
  }
  // Must stand before the next test, which would also match "free_decor" and drop it.
  if (name.find("free_decor") != std::string::npos) return {FreeDecor(text)};
  // Other furniture yields no reward and no exception, so callers can't count on a first element.
  if (name.find("decor") != std::string::npos) return {};
  if (name == "booster") return {Booster(amount, DrawBooster(given))};
  for (int idx = 0; idx < static_cast<int>(boosterNames.size()); ++idx)
    if (name == ToLower(boosterNames[idx])) return {Booster(amount, idx)};
  if (name == "seasonal_currency" || name == "coupon")
    return {Named(RegularType::SeasonalCurrency, amount, "seasonal_coupon")};
  throw std::invalid_argument("Reward Not Found!\nReward Text: " + text);
}

}  // namespace

std::vector<RegularData> Utilities::ParseRegular(std::string_view text, ParseRegularFormat format,
                                                 const std::vector<RegularData>* uniqueRewards) {
  if (text.find('|') != std::string_view::npos)
    return ParseRegular(std::vector{std::string(text)}, format, uniqueRewards);
  // A comma next to an apostrophe belongs to what a daily reward brings and must not split the
  // text.
  if (text.find(',') != std::string_view::npos && text.find('\'') == std::string_view::npos) {
    std::vector<RewardChance::PairList> alternatives{{Split(text, ","), {}}};
    return RewardChance::GenerateRewards(alternatives, format);
  }
  return ReadOne(ToLower(text), format, uniqueRewards);
}

std::vector<RegularData> Utilities::ParseRegular(const std::vector<std::string>& texts, ParseRegularFormat format,
                                                 const std::vector<RegularData>* uniqueRewards) {
  std::vector<RegularData> rewards;
  // Bars are gone after this split, so the inner call can't come back here. "50 money|20 money"
  // ends as one reward of 70.
  for (const std::string& text : GetPureRegularItemList(texts))
    for (RegularData& reward : ParseRegular(text, format, uniqueRewards)) Merge(rewards, std::move(reward));
  return rewards;
}

void Utilities::Merge(std::vector<RegularData>& rewards, RegularData reward) {
  for (RegularData& known : rewards)
    if (known.type == reward.type && known.name == reward.name) {
      // The newer reward takes the older one's place in the list with the sum of both; its other
      // members replace the older ones.
      reward.UpdateAmount(Sum(known.amount, reward.amount));
      known = std::move(reward);
      return;
    }
  rewards.push_back(std::move(reward));
}

std::vector<std::string> Utilities::GetPureRegularItemList(const std::vector<std::string>& texts) {
  std::vector<std::string> pure;
  for (const std::string& text : texts)
    for (std::string& part : Split(text, "|")) pure.push_back(std::move(part));
  return pure;
}

std::string Utilities::GetDurationText(double minutes) {
  struct Unit {
    double minutes;
    const char *key, *fallback;
  };
  constexpr Unit units[] = {{1440, "cooldown_d", "(x)d"},
                            {60, "cooldown_h", "(x)h"},
                            {1, "cooldown_m", "(x)m"},
                            {1 / 60., "cooldown_s", "(x)s"}};
  // Takes the largest unit that fits. The search leaves out the last one, so seconds remain for
  // whatever is shorter than a minute.
  const Unit* unit = std::find_if(units, std::end(units) - 1, [=](const Unit& u) { return minutes >= u.minutes; });
  // The fraction is dropped and no smaller unit follows: 90 minutes give 1 hour, 2000 give 1 day.
  const auto count = static_cast<std::int64_t>(minutes / unit->minutes);
  return Replace(outside->translate(unit->key, unit->fallback), "(x)", std::to_string(count));
}
