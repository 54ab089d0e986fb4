#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Box.h"
#include "engine/DateTime.h"
#include "engine/Vector2.h"

// Small things that the whole game uses. Features add their own to this namespace, in headers and
// sources of their own.
namespace Utilities {

// --- Dates
inline std::int64_t ToUnixTimeStamp(DateTime date) { return date.UnixMilliseconds(); }
inline DateTime UnixTimeStampToDateTime(std::int64_t milliseconds) {
  return DateTime::FromUnixMilliseconds(milliseconds);
}
// What a date that was never set is stored as.
inline DateTime TimeStampMinValue() { return DateTime::Epoch(); }
// "3d ago", "2h 5m ago"; "1h 30m" for a time to come.
std::string TimeFrom(DateTime from, DateTime to);

// --- Texts
std::string ToTitleCase(std::string_view text);                 // "double_drill" to "Double_Drill"
std::string ToTitleCaseWithSpaces(std::string_view text);       // "daily_reward" to "Daily Reward"
std::string ToSentenceCase(std::string_view text);              // "fireplace" to "Fireplace"
std::string TitleCaseToSnakeCase(std::string_view text);        // "Double Drill" to "double_drill"
std::string PascalCaseToSnakeCase(std::string_view text);       // "DailyReward" to "daily_reward"
std::string SnakeCaseToPascalCase(std::string_view text);       // "daily_reward" to "DailyReward"
std::string AddSpacesToSentence(std::string_view text);         // "NoAdsOffer" to "No Ads Offer"
std::string RemoveSpacesAndAposthropes(std::string_view text);  // "living_room's" to "livingrooms"
std::string WithDecimalPoint(const std::string& number);        // "4.5" as the language writes it
std::string AddCommas(double number);                           // 12345 to "12,345", with the language's marks
std::string AddCommas(float number);                            // 1234.5 to "1,234.50"
inline std::string AddCommas(int number) { return AddCommas(static_cast<double>(number)); }
// Shows a sprite inside a text.
std::string GetIcon(std::string_view spriteName);
// "1.5,2"; what is no number is 0, what is no pair is 0,0.
Vector2 ToVector2(std::string_view text);
std::string Vector2ToString(Vector2 vector);

// --- Numbers
// Stops at the greatest and the least number.
int Sum(int a, int b);
// Bits count from 0; the sign bit never tests as set.
bool TestBinaryIntValue(int value, int position);
int SetBinaryIntValue(int value, int position);
int BitCount(int value);  // 0 for negative ones
bool Approximately(double a, double b, double tolerance);
// How much of `a` lies in `b`, in percent.
int IntersectionPercentage(const Box& a, const Box& b);
// The game's version is this one or later. Throws for what is no version.
bool IsCurrentVersionEnough(std::string_view version);

// --- Chance
// "5", or any of "2-3". Throws for what is neither.
int GetAmountFromRange(std::string_view text);
// `count` of the list, in the order drawn; the others go to `leftover`. Throws when there are too few.
std::vector<int> GetRandomIndex(std::vector<int> list, int count, std::vector<int>* leftover = nullptr);
// The index of one of the weights; the greater, the more likely.
std::size_t GetRandomIndexWithChances(const std::vector<float>& chances);
template <class T>
const T& GetRandomElementWithChancesFromList(const std::vector<T>& list, const std::vector<float>& chances) {
  return list.at(GetRandomIndexWithChances(chances));
}

}  // namespace Utilities
