/*
 * Turns numbers, vectors, boxes, colors and flags into text and back, and holds the lookups that
 * the type classes share. Reading returns false where the text doesn't fit; vectors, boxes and
 * colors are read into locals first, so a failure leaves the old value. Larger forms are put
 * together from smaller ones: a box is two vectors, a vector two numbers.
 */
#include "engine/Fields.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "engine/SceneObject.h"

Members::Member Members::Find(std::string_view name) const {
  const auto found = std::find_if(all.begin(), all.end(), [name](const Member& member) { return member.name == name; });
  // An unknown name gives a Member without a type, which converts to false.
  return found == all.end() ? Member() : *found;
}

namespace types {
namespace {

template <class T>
std::string Shortest(T value) {
  // Long enough for the longest results: 20 characters for a 64-bit integer, 24 for a double.
  std::array<char, 64> text;
  const auto end = std::to_chars(text.data(), text.data() + text.size(), value).ptr;
  return std::string(text.data(), end);
}

template <class T>
bool Whole(std::string_view text, T& value) {
  text = Trim(text);
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The number must reach to the end of the text: "12px" stops at the "p" and fails, as does a
  // number too large for T.
  return error == std::errc() && end == text.data() + text.size();
}

}  // namespace

std::string WriteNumber(std::int64_t value) { return Shortest(value); }
std::string WriteNumber(double value) { return Shortest(value); }
std::string WriteNumber(float value) { return Shortest(value); }
bool ReadNumber(std::string_view text, std::int64_t& value) { return Whole(text, value); }
bool ReadNumber(std::string_view text, double& value) { return Whole(text, value); }

std::string Write(Vector2 value) { return WriteNumber(value.x) + " " + WriteNumber(value.y); }

// "3 4", or "3" for both.
bool Read(std::string_view text, Vector2& value) {
  const std::size_t blank = text.find(' ');
  double x, y;
  if (!ReadNumber(text.substr(0, blank), x)) return false;
  if (blank == std::string_view::npos) y = x;
  else if (!ReadNumber(text.substr(blank + 1), y)) return false;
  value = {static_cast<float>(x), static_cast<float>(y)};
  return true;
}

std::string Write(const Box& value) { return Write(value.min) + " " + Write(value.max); }

bool Read(std::string_view text, Box& value) {
  // In "0 0 16 9" the second blank is at 3, which leaves "0 0" for min and "16 9" for max. With no
  // blank at all npos + 1 wraps to 0, the search finds nothing again, and reading fails.
  const std::size_t second = text.find(' ', text.find(' ') + 1);
  Vector2 min, max;
  if (second == std::string_view::npos || !Read(text.substr(0, second), min) || !Read(text.substr(second + 1), max))
    return false;
  value = {min, max};
  return true;
}

std::string Write(Color value) { return value.Hex(); }

bool Read(std::string_view text, Color& value) {
  // The fallback has negative parts to tell a failure from a color that was read.
  const Color none{-1, -1, -1, -1}, read = Color::Parse(text, none);
  if (read == none) return false;
  value = read;
  return true;
}

bool BoolType::Read(void* value, std::string_view text) const {
  const bool isTrue = text == "true" || text == "True" || text == "1";
  if (!isTrue && text != "false" && text != "False" && text != "0") return false;
  Value(value) = isTrue;
  return true;
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r";
  // For a text of blanks alone, min turns npos into the size and the rest is empty; below, npos +
  // 1 wraps to 0.
  text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
  return text.substr(0, text.find_last_not_of(blanks) + 1);
}

Object* FindOn(Object* target, const std::function<bool(Object*)>& fits) {
  // Null comes back as null, without asking `fits`.
  if (!target || fits(target)) return target;
  if (const auto* object = dynamic_cast<SceneObject*>(target))
    for (Component* component : object->Components())
      if (fits(component)) return component;
  return nullptr;
}

}  // namespace types
