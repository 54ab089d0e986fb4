/*
 * Free functions for dates, texts, numbers and chance that keep no state of their own.
 * Translations, the device's version and random values are fetched at each call, so a number
 * written as text depends on the language. The text functions leave their input alone and return a
 * new string. Both AddCommas print a plain number first and leave the language's marks to Group.
 * The draws from a list throw when it is too short for them.
 */
#include "foundation/Utilities.h"

#include <algorithm>
#include <bit>
#include <cctype>
#include <cmath>
#include <cstdio>
#include <limits>
#include <stdexcept>

#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Random.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"

namespace Utilities {
namespace {

// Names and keys are English; bytes of other letters stay as they are.
bool IsUpper(char c) { return c >= 'A' && c <= 'Z'; }
bool IsLower(char c) { return c >= 'a' && c <= 'z'; }
bool IsLetter(char c) { return IsUpper(c) || IsLower(c) || static_cast<unsigned char>(c) >= 128; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
char Upper(char c) { return IsLower(c) ? static_cast<char>(c - 'a' + 'A') : c; }
char Lower(char c) { return IsUpper(c) ? static_cast<char>(c - 'A' + 'a') : c; }

// Makes "-1,234,567.50" of "-1234567.50". The sign is skipped by first, so that no mark lands
// right behind it; end is the place of the point, or the length when there is none.
std::string Group(std::string number) {
  const std::size_t first = number[0] == '-' ? 1 : 0;
  const std::size_t end = std::min(number.find('.'), number.size());
  number = Utilities::WithDecimalPoint(number);
  // From right to left, so that a mark shifts only digits that are already done. The end was taken
  // before the point was replaced, as its translation may look different.
  for (std::size_t at = end; at > first + 3;) number.insert(at -= 3, outside->translate("thousands_mark", ","));
  return number;
}

}  // namespace

// --- Dates

std::string TimeFrom(DateTime from, DateTime to) {
  const std::int64_t ticks = from.ticks - to.ticks;
  if (!ticks) return "current";
  // A tick is 100 nanoseconds, so 10,000 make a millisecond. The largest unit that fits decides
  // the form: 7500 seconds give "2h 5m".
  const std::int64_t milliseconds = std::abs(ticks) / 10'000, seconds = milliseconds / 1000;
  const std::string ago = ticks > 0 ? " ago" : "";
  const auto number = [](std::int64_t value) { return std::to_string(value); };
  if (seconds >= 86400) return number(seconds / 86400) + "d" + ago;
  if (seconds >= 3600) return number(seconds / 3600) + "h " + number(seconds / 60 % 60) + "m" + ago;
  if (seconds >= 60) return number(seconds / 60) + "m" + ago;
  if (milliseconds > 0) return number(std::max<std::int64_t>(seconds, 1)) + "s" + ago;
  return "";
}

// --- Texts

// Words of capitals stay as they are; what follows an apostrophe is always small.
std::string ToTitleCase(std::string_view text) {
  std::string title(text);
  const auto isInWord = [](char c) { return IsLetter(c) || IsDigit(c) || c == '\''; };
  // A word begins at its first letter, so "3d" becomes "3D"; digits and apostrophes inside don't
  // end it.
  for (auto word = title.begin(); (word = std::find_if(word, title.end(), IsLetter)) != title.end();) {
    const auto end = std::find_if_not(word, title.end(), isInWord);
    const auto apostrophe = std::find(word, end, '\'');
    // One small letter before the apostrophe is enough to redo the word: "dRILL" becomes "Drill",
    // while "VIP" stays.
    if (std::any_of(word, apostrophe, IsLower)) std::transform(word, apostrophe, word, Lower);
    std::transform(apostrophe, end, apostrophe, Lower);
    *word = Upper(*word);
    word = end;
  }
  return title;
}

// A separator before the very last character stays.
std::string ToTitleCaseWithSpaces(std::string_view text) {
  std::string title = ToSentenceCase(text);
  // Written as i + 2, since size() - 2 would wrap around for texts shorter than two characters.
  for (std::size_t i = 1; i + 2 < title.size(); ++i)
    if (title[i] == '_' || title[i] == ' ') {
      title[i] = ' ';
      ++i;
      title[i] = Upper(title[i]);
    }
  return title;
}

std::string ToSentenceCase(std::string_view text) {
  std::string sentence(text);
  if (!sentence.empty()) sentence[0] = Upper(sentence[0]);
  return sentence;
}

std::string TitleCaseToSnakeCase(std::string_view text) {
  std::string snake(text);
  std::transform(snake.begin(), snake.end(), snake.begin(), [](char c) { return c == ' ' ? '_' : Lower(c); });
  return snake;
}

std::string PascalCaseToSnakeCase(std::string_view text) {
  std::string snake;
  for (char c : text) {
    // Each capital but a leading one gets its own underscore, so "VIPOffer" becomes "v_i_p_offer".
    if (IsUpper(c) && !snake.empty()) snake += '_';
    snake += Lower(c);
  }
  return snake;
}

std::string SnakeCaseToPascalCase(std::string_view text) {
  std::string pascal;
  bool isFirst = true;
  for (char c : text) {
    if (c != '_') pascal += isFirst ? Upper(c) : c;
    isFirst = c == '_';
  }
  return pascal;
}

std::string AddSpacesToSentence(std::string_view text) {
  std::string sentence;
  for (char c : text) {
    if (IsUpper(c) && !sentence.empty() && sentence.back() != ' ') sentence += ' ';
    sentence += c;
  }
  return sentence;
}

std::string RemoveSpacesAndAposthropes(std::string_view text) {
  std::string rest(text);
  std::erase_if(rest, [](char c) { return c == ' ' || c == '_' || c == '\''; });
  return rest;
}

std::string WithDecimalPoint(const std::string& number) {
  return Replace(number, ".", outside->translate("decimal_point", "."));
}

std::string AddCommas(double number) {
  char text[400];
  // Here round takes halves away from zero, 2.5 to 3, where %.0f alone would print 2. The greatest
  // double has 309 digits, which text can hold.
  std::snprintf(text, sizeof text, "%.0f", std::round(number) + 0.);  // the sum makes 0 of -0
  return Group(text);
}

std::string AddCommas(float number) {
  char text[100];
  std::snprintf(text, sizeof text, "%.2f", static_cast<double>(number));
  return Group(text);
}

std::string GetIcon(std::string_view spriteName) { return "<sprite name=\"" + std::string(spriteName) + "\">"; }

Vector2 ToVector2(std::string_view text) {
  const std::vector<std::string> numbers = Split(text, ",");
  if (numbers.size() != 2) return {};
  double x = 0, y = 0;
  types::ReadNumber(numbers[0], x);
  types::ReadNumber(numbers[1], y);
  return {static_cast<float>(x), static_cast<float>(y)};
}

std::string Vector2ToString(Vector2 vector) {
  return types::WriteNumber(vector.x) + "," + types::WriteNumber(vector.y);
}

// --- Numbers

int Sum(int a, int b) {
  // Added in 64 bits, where two ints can't overflow, and then cut: 2147483000 plus 1000 gives
  // 2147483647.
  const std::int64_t sum = static_cast<std::int64_t>(a) + b;
  return static_cast<int>(
      std::clamp<std::int64_t>(sum, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

bool TestBinaryIntValue(int value, int position) { return (value & SetBinaryIntValue(0, position)) > 0; }

int SetBinaryIntValue(int value, int position) {
  // The & 31 keeps the shift within the int, since shifting by 32 or more is undefined; position
  // 33 sets bit 1.
  return static_cast<int>(static_cast<unsigned>(value) | 1u << (position & 31));
}

int BitCount(int value) { return value < 0 ? 0 : std::popcount(static_cast<unsigned>(value)); }

bool Approximately(double a, double b, double tolerance) { return a >= b - tolerance && a <= b + tolerance; }

int IntersectionPercentage(const Box& a, const Box& b) {
  const Vector2 shared = a.Cut(b).Size(), whole = a.Size();
  return static_cast<int>(std::nearbyint(shared.x * shared.y / (whole.x * whole.y) * 100));
}

bool IsCurrentVersionEnough(std::string_view version) {
  const std::vector<std::string> numbers = Split(version, ".");
  const auto isNumber = [](const std::string& text) { return ParseNumber(text) >= 0; };
  if (numbers.size() < 2 || numbers.size() > 4 || !std::all_of(numbers.begin(), numbers.end(), isNumber))
    throw std::invalid_argument("no version: " + std::string(version));
  return Device::CompareVersions(Device::Version(), version) >= 0;
}

// --- Chance

int GetAmountFromRange(std::string_view text) {
  const std::size_t dash = text.find('-');
  if (dash == std::string_view::npos) return ParseNumber(text);
  const int low = ParseNumber(text.substr(0, dash)), high = ParseNumber(text.substr(dash + 1));
  // Range leaves out its upper end, hence the 1: "2-3" asks for 2 to 4. The min keeps that 1 from
  // overflowing at the greatest int.
  return Random::Range(low, std::min(high, std::numeric_limits<int>::max() - 1) + 1);
}

std::vector<int> GetRandomIndex(std::vector<int> list, int count, std::vector<int>* leftover) {
  if (count > static_cast<int>(list.size())) throw std::out_of_range("Cannot get elements more than the list size!");
  Random::Shuffle(list);
  const auto rest = list.begin() + std::max(count, 0);
  // The rest is appended, so what leftover held stays, and it must be copied before the erase. A
  // negative count draws nothing.
  if (leftover) leftover->insert(leftover->end(), rest, list.end());
  list.erase(rest, list.end());
  return list;
}

std::size_t GetRandomIndexWithChances(const std::vector<float>& chances) {
  if (chances.empty()) throw std::out_of_range("no chances");
  float sum = 0;
  for (float chance : chances) sum += chance;
  const float target = sum * Random::Value();
  float total = 0;
  // The weights needn't add up to 1: with 1 and 3, a Value of 0.2 makes the target 0.8 and picks
  // index 0, while 0.5 makes it 2 and picks index 1. The last index needs no test, so rounding
  // can't leave the draw without a result.
  for (std::size_t i = 0; i + 1 < chances.size(); ++i)
    if (target <= (total += chances[i])) return i;
  return chances.size() - 1;
}

}  // namespace Utilities
