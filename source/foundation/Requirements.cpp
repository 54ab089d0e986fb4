/*
 * Decides whether conditions written as texts hold for the player at this moment.
 * CheckRequirements cuts a text at the colon, finds the test for the lowercase key and hands it a
 * Condition: the room asked about, the value and the value's words. Lists join their texts by
 * "and", while "//" within a text joins alternatives by "or", each of which goes through the
 * single check again. Nothing is cached: each call reads the save data and the outside services
 * anew. Unreadable texts surface as exceptions, and FaultOf finds them by running the checks.
 */
#include "foundation/Requirements.h"

#include <algorithm>
#include <array>
#include <map>
#include <stdexcept>

#include "engine/Log.h"
#include "engine/Scenes.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"

namespace {

using Utilities::ParseNumber;
using Utilities::Split;
using Utilities::ToLower;

bool IsSame(std::string_view a, std::string_view b) { return ToLower(a) == ToLower(b); }

// Only an invalid argument becomes 0; any other exception passes through.
int NumberOr0(std::string_view text) {
  try {
    return ParseNumber(text);
  } catch (const std::invalid_argument&) {
    return 0;
  }
}

// What stands behind the key: "7", ">= 7" or more words.
struct Condition {
  int room;  // the one that the caller asks about
  std::string value;
  std::vector<std::string> words;

  // Just two words make an operator and a number: ">= 7" gives ">=" and "7". For "7" alone the
  // operator is empty, which Compare answers with a throw, so only tests that use nothing but
  // Number can take it.
  std::string Operator() const { return words.size() == 2 ? words[0] : ""; }
  const std::string& Number() const { return words.size() == 2 ? words[1] : value; }
  bool Compare(int mine) const { return Utilities::CompareIntByStringOperator(mine, NumberOr0(Number()), Operator()); }
};

bool Always(const Condition&) { return true; }

bool HasLives(const Condition& condition) {
  // Compared before the date is looked at, so a bad operator throws even while lives are
  // unlimited.
  const bool hasAsMany = condition.Compare(static_cast<int>(Utilities::GetRegularOwned({.type = RegularType::Lives})));
  // infiniteLife is the moment when unlimited lives end; until then the condition fails, however
  // many lives there are.
  return hasAsMany && SaveManager::privateData().infiniteLife <= outside->now();
}

bool IsEnergyDepleted(const Condition& condition) {
  try {
    // A trial only, its result is dropped. Compare would silently take "even" for 0, so words must
    // be told from numbers before it is called.
    ParseNumber(condition.Number());
  } catch (const std::invalid_argument& error) {
    Log::Error(error.what());
    // For "even" and a count of 4 this gives true, for "odd" false.
    return Utilities::CompareIntByStringOperator(SaveManager::privateData().energyDepletedCount, condition.Number());
  }
  return condition.Compare(SaveManager::privateData().energyDepletedCount);
}

bool IsTime(const Condition& condition) {
  // Needs an operator and a number, else at() throws. Milliseconds since 1970 don't fit into an
  // int, hence the 64 bits.
  return Utilities::CompareLongByStringOperator(outside->now().UnixMilliseconds(),
                                                ParseNumber<std::int64_t>(condition.words.at(1)), condition.words[0]);
}

bool IsCountry(const Condition& condition) {
  const std::vector<std::string> countries = Split(condition.value, ",");
  // The codes are compared letter for letter, so upper and lower case differ here, unlike in the
  // keys.
  return std::find(countries.begin(), countries.end(), SaveManager::publicData().country) != countries.end();
}

bool IsRoom(const std::string& name, int room) {
  const int index = outside->roomIndex(name);
  // A negative index stands for an unknown name and is ruled out first, or it would match a caller
  // whose room is negative too.
  return index >= 0 && index == room;
}

// "LIVING_ROOM-Fireplace >= 1"
bool IsFurnitureBought(const Condition& condition) {
  // The first dash ends the name of the room. The example above becomes the room LIVING_ROOM and
  // the words "Fireplace", ">=" and "1".
  const std::size_t dash = condition.value.find('-');
  if (dash == std::string::npos) throw std::invalid_argument("no furniture is named: " + condition.value);
  const std::vector<std::string> words = Split(condition.value.substr(dash + 1), " ");
  const int number = ParseNumber(words.at(2)), room = outside->roomIndex(condition.value.substr(0, dash));
  // The room must exist in the save data as well as by name, since the lists there may be shorter.
  const bool hasRoom = room >= 0 && room < std::ssize(SaveManager::privateData().decorItemBought);
  const int category = hasRoom && outside->hasFurniture(room) ? outside->categoryIndex(room, words[0]) : -1;
  const int bought = category < 0 ? 0 : outside->boughtVariants(room, category);
  // The comparison runs first so that a bad operator throws even for unknown furniture. The
  // category is checked after it, or "< 1" would hold for furniture that doesn't exist.
  return Utilities::CompareIntByStringOperator(bought, number, words[1]) && category >= 0;
}

// "LIVING_ROOM >= 1"
bool IsAllFurnitureBought(const Condition& condition) {
  // The number is read when the lambda is made, so a text with too few words throws before any
  // room is looked up.
  const auto isEnough = [&condition, number = ParseNumber(condition.words.at(2))](int bought) {
    return Utilities::CompareIntByStringOperator(bought, number, condition.words[1]);
  };
  isEnough(0);  // whatever is there: it may throw
  const int room = outside->roomIndex(condition.words[0]);
  // An unknown room, or one whose furniture isn't there, never counts as complete.
  if (room < 0 || !outside->hasFurniture(room)) return false;
  if (room >= static_cast<int>(SaveManager::privateData().decorCategoryUnlocked.size())) return false;
  // Every category has to pass by itself: with ">= 1", variants bought of 3, 1 and 0 fail at the
  // third.
  for (int category = 0; category < static_cast<int>(SaveManager::privateData().decorCategoryUnlocked[room].size());
       ++category)
    if (!isEnough(outside->boughtVariants(room, category))) return false;
  return true;
}

bool IsAnyBoosterOwned(const Condition& condition) {
  // Each booster is compared alone and nothing is added up: one each of two kinds doesn't meet ">=
  // 2".
  return std::any_of(SaveManager::privateData().currentAmulet.begin(), SaveManager::privateData().currentAmulet.end(),
                     [&](int owned) { return condition.Compare(owned); });
}

bool IsAdvertAvailable(const Condition& condition) {
  // The position in this list is the number that isAdReady gets, so the order matters: "Helper"
  // becomes 1. Any other text has to be a number itself.
  static constexpr std::array kinds{"SuccessLevelComplete", "Helper", "Neutral", "Interstitial"};
  const auto named = std::find(kinds.begin(), kinds.end(), condition.value);
  return outside->isAdReady(named != kinds.end() ? static_cast<int>(named - kinds.begin())
                                                 : ParseNumber(condition.value));
}

bool IsInFreeRoom(const Condition& condition) {
  // Both words are accepted in any case, and others must throw before the comparison below, which
  // would take them for "false".
  if (!IsSame(condition.value, "true") && !IsSame(condition.value, "false"))
    throw std::invalid_argument("neither true nor false: " + condition.value);
  // For "false" in an ordinary room both sides are false, so the condition holds.
  return SaveManager::privateData().isFreeDecorRoom == IsSame(condition.value, "true");
}

// A text that can't be read throws whatever the player has: else FaultOf would miss it.
using Test = bool (*)(const Condition&);
using C = const Condition&;

// Keys must be in lower case, because the text's key is lowered before the search. Those with
// Always hold for any value; without their entries they would count as unknown and fail.
const std::map<std::string_view, Test> tests{
    {"game_level", [](C c) { return c.Compare(SaveManager::publicData().currentLevelPlayed); }},
    {"energy_count", HasLives},
    {"energy_depleted", IsEnergyDepleted},
    {"timestamp", IsTime},
    {"player_language", [](C c) { return SaveManager::playerData().currentLanguage == c.value; }},
    {"not_player_language", [](C c) { return SaveManager::playerData().currentLanguage != c.value; }},
    {"player_country", IsCountry},
    {"not_player_country", [](C c) { return !IsCountry(c); }},
    {"currentroom", [](C c) { return IsRoom(c.value, CurrentRoom()); }},
    {"currentscene", [](C c) { return IsSame(Scenes::ActiveName(), c.value); }},
    {"force_decor", [](C c) { return IsRoom(c.value, c.room); }},
    {"decor_bought", IsFurnitureBought},
    {"total_category_bought",
     [](C c) {
       // Unlike Compare, this reads the number strictly and throws if it isn't one.
       return Utilities::CompareIntByStringOperator(outside->ownedCategories(c.room), ParseNumber(c.Number()),
                                                    c.Operator());
     }},
    {"all_decor_category_bought", IsAllFurnitureBought},
    {"one_of_hint_owned", IsAnyBoosterOwned},
    {"not_in_cooldown", [](C c) { return !CooldownManager::IsOnCooldown(CooldownID(ParseNumber(c.value)), true); }},
    {"ads_available", IsAdvertAvailable},
    {"noads_status",
     [](C) {
       // Holds while neither the permanent nor the temporary removal of ads is in force.
       return !SaveManager::privateData().noAdsStatus &&
              SaveManager::privateData().temporaryNoAdsEndDate <= outside->now();
     }},
    {"match3_mode", [](C c) { return IsSame(outside->boardMode(), c.value); }},
    {"min_game_version", [](C c) { return Utilities::IsCurrentVersionEnough(c.value); }},
    {"seasonaltype", [](C c) { return outside->seasonType() == ParseNumber(c.value); }},
    {"dialogue_shown", [](C c) { return bool(SaveManager::privateData().dialogueShowed.at(NumberOr0(c.Number()))); }},
    {"is_in_free_decor_room", IsInFreeRoom},
    {"is_not_in_contest_room",
     [](C c) {
       // In an ordinary room this holds whatever the number is; in a free one only if the number
       // is that of another room.
       return !SaveManager::privateData().isFreeDecorRoom ||
              SaveManager::publicData().currentRoomFreeDecor != NumberOr0(c.Number());
     }},
    {"total_decor_built", Always},
    {"total_decor_bought", Always},
    {"decor_use", Always},
    {"decor_bought_variant", Always},
    {"decor_category_unlocked", Always},
    {"decor_not_owned", Always},
};

// All are evaluated, so that the log tells how each one stands.
bool HoldsOneOf(int room, const std::vector<std::string>& alternatives) {
  bool holds = false;
  // A throw from one alternative ends the whole check, even when an earlier one already held.
  for (const std::string& alternative : alternatives) {
    Log::Debug("requirement2: " + alternative);
    if (Utilities::CheckRequirements(room, alternative)) holds = true;
  }
  Log::Debug(std::string("result???: ") + (holds ? "True" : "False"));
  return holds;
}

}  // namespace

bool Utilities::CheckRequirements(int room, std::string_view requirement) {
  // These fixed words have no colon, so they must be dealt with before the split. They are matched
  // exactly, in capitals.
  if (requirement.empty() || requirement == "ALWAYS_UNLOCKED") return true;
  if (requirement == "CHECK_FROM_CODE" || requirement == "ALWAYS_LOCKED") return false;
  const std::vector<std::string> parts = Split(requirement, ":");
  if (parts.size() < 2) throw std::invalid_argument("a requirement without a value: " + parts[0]);
  const auto test = tests.find(ToLower(parts[0]));
  // An unknown key gives a warning and no exception, so FaultOf doesn't report it.
  if (test == tests.end()) {
    Log::Warning("Requirement not registered");
    return false;
  }
  // For "game_level:>= 7" the test gets the value ">= 7" and the words ">=" and "7".
  return test->second({room, parts[1], Split(parts[1], " ")});
}

bool Utilities::CheckRequirements(int room, const std::vector<std::string>& requirements) {
  // Stops at the first text that fails, so later ones aren't even read. An empty list holds.
  return std::all_of(requirements.begin(), requirements.end(), [room](const std::string& requirement) {
    if (requirement.find("//") == std::string::npos) return CheckRequirements(room, requirement);
    // Alternatives are separated before the colon is looked for, as each has a key of its own. At
    // time 25, "timestamp:<= 10//timestamp:>= 20" gives false and true, so it holds.
    return HoldsOneOf(room, Split(requirement, "//"));
  });
}

std::optional<std::string> Utilities::GetNotPassedRequirement(const std::vector<std::string>& requirements, int room) {
  for (const std::string& requirement : requirements)
    if (!CheckRequirements(room, requirement)) return requirement;
  return std::nullopt;
}

std::string Utilities::FaultOf(const std::vector<std::string>& requirements) try {
  // Each text is wrapped into a list of its own: the list form splits alternatives, and a
  // condition that merely fails doesn't keep the next from being read. The results are ignored,
  // only the first exception counts.
  for (const std::string& requirement : requirements) CheckRequirements(0, std::vector{requirement});
  return {};
} catch (const std::exception& fault) {
  return fault.what();
}

// All comparisons of two numbers end here. An empty operator throws like an unknown one.
bool Utilities::CompareLongByStringOperator(std::int64_t a, std::int64_t b, std::string_view comparison) {
  if (comparison == "=") return a == b;
  if (comparison == ">") return a > b;
  if (comparison == "<") return a < b;
  if (comparison == ">=") return a >= b;
  if (comparison == "<=") return a <= b;
  if (comparison == "!=") return a != b;
  throw std::invalid_argument("Requirement for decor_bought operator not found. operator: " + std::string(comparison));
}

bool Utilities::CompareIntByStringOperator(int a, int b, std::string_view comparison) {
  return CompareLongByStringOperator(a, b, comparison);
}

// The type of the second argument chooses the overload: a text means parity, a number needs an
// operator as third.
bool Utilities::CompareIntByStringOperator(int value, std::string_view parity) {
  const std::string word = ToLower(parity);
  if (word == "even") return value % 2 == 0;
  if (word == "odd") return value % 2 == 1;
  throw std::invalid_argument("Comparing int and string is invalid. operator: " + word);
}
