/*
 * Checks paths and compares them by whole segments. Clean is where raw text is checked and brought
 * into its one form, without empty segments; First and IsWithin rely on that form, while Split
 * passes over empty segments itself. Split gives views into the text it was given, which has to
 * outlive them.
 */
#include "cloud/TreePath.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Refusal.h"

namespace {

// Names are keys of JSON, which can only hold UTF-8.
bool IsUtf8(std::string_view path) {
  // Plain ASCII needs no closer look. For the rest, dump throws when the text is no UTF-8.
  if (std::ranges::none_of(path, [](char c) { return c & 0x80; })) return true;
  try {
    return !nlohmann::json(path).dump().empty();
  } catch (const nlohmann::json::exception&) {
    return false;
  }
}

}  // namespace

namespace TreePath {

std::vector<std::string_view> Split(std::string_view path) {
  std::vector<std::string_view> segments;
  while (!path.empty()) {
    const std::size_t end = std::min(path.find('/'), path.size());
    // An empty segment gives end 0 and is skipped, so "//a/b/" gives "a" and "b".
    if (end) segments.push_back(path.substr(0, end));
    path.remove_prefix(std::min(end + 1, path.size()));
  }
  return segments;
}

std::string Clean(std::string_view path) {
  if (path.size() > longest) throw Refusal{400, "the path is too long"};
  if (std::any_of(path.begin(), path.end(), [](unsigned char c) { return c < ' ' || c == 127; }))
    throw Refusal{400, "the path holds control characters"};
  if (!IsUtf8(path)) throw Refusal{400, "the path is no text"};
  const std::vector<std::string_view> segments = Split(path);
  if (segments.size() > deepest) throw Refusal{400, "the path is too deep"};
  std::string clean;
  for (std::string_view segment : segments) clean = Join(clean, segment);
  return clean;
}

std::string First(std::string_view path, std::size_t count) {
  // Each round moves to the next slash: for "a/b/c" and 2, `end` goes from 0 to 1 to 3, which
  // gives "a/b". With fewer segments it's the whole path.
  std::size_t end = 0;
  while (count-- && end < path.size()) end = std::min(path.find('/', end + (end > 0)), path.size());
  return std::string(path.substr(0, end));
}

std::string Join(std::string_view path, std::string_view below) {
  std::string joined(path);
  if (!path.empty() && !below.empty()) joined += '/';
  return joined.append(below);
}

bool IsPlace(std::string_view name) {
  constexpr std::size_t digits = 6;
  // "01" is refused, or it would be the same place as "1".
  return !name.empty() && name.size() <= digits && name.find_first_not_of("0123456789") == name.npos &&
         (name == "0" || name[0] != '0');
}

bool IsWithin(std::string_view inner, std::string_view outer) {
  // The slash matters: "a/b" is within "a", but "ab" isn't.
  return outer.empty() || (inner.starts_with(outer) && (inner.size() == outer.size() || inner[outer.size()] == '/'));
}

bool Fits(std::string_view path, std::string_view form, std::string_view player, std::vector<std::string>* names) {
  const std::vector<std::string_view> segments = Split(path), wanted = Split(form);
  if (segments.size() != wanted.size()) return false;
  std::vector<std::string> found;
  for (std::size_t i = 0; i < segments.size(); ++i) {
    if (wanted[i] == "*")
      found.emplace_back(segments[i]);
    else if (segments[i] != (wanted[i] == "$uid" ? player : wanted[i]))
      return false;
  }
  // Set only when all fits; otherwise the caller's names stay as they were.
  if (names) *names = std::move(found);
  return true;
}

bool IsOnWay(const std::vector<std::string_view>& path, const std::vector<std::string_view>& form) {
  for (std::size_t i = 0; i < std::min(path.size(), form.size()); ++i)
    if (form[i] != "*" && form[i] != path[i]) return false;
  return true;
}

}  // namespace TreePath
