/*
 * Remembers what was read, including that something isn't there: `nodes` and `keys` say what is
 * known, `entries` hold the values. Get answers none for absent and unknown alike, so ask HasKey
 * first.
 */
#include "cloud/KnownNodes.h"

void KnownNodes::Clear() {
  nodes.clear();
  keys.clear();
  entries.clear();
}

void KnownNodes::AddKey(std::string_view key, const std::optional<std::string>& value) {
  keys.emplace(key);
  if (value) AddEntry(key, *value);
}

bool KnownNodes::HasRange(std::string_view from, std::string_view before) const {
  if (nodes.empty()) return false;
  for (std::size_t end = from.find('/'); end != from.npos; end = from.find('/', end + 1)) {
    const std::string_view node = from.substr(0, end);
    // With "a/b" known, "a/b/c" up to "a/b/d" is covered, but not up to "a/c", which sorts after
    // "a/b0".
    if (nodes.contains(node)) return before <= std::string(node) + "0";  // '0' follows '/'
  }
  return false;
}

std::optional<std::string> KnownNodes::Get(std::string_view key) const {
  const auto found = entries.find(key);
  return found == entries.end() ? std::nullopt : std::optional(found->second);
}

void KnownNodes::ForEach(std::string_view from, std::string_view before, std::size_t atMost, const Visit& visit) const {
  std::size_t count = 0;
  for (auto entry = entries.lower_bound(from); entry != entries.end() && entry->first < before; ++entry)
    if (++count > atMost)
      return;
    else
      visit(entry->first, entry->second);
}

bool KnownNodes::Change(std::string_view key, std::optional<std::string_view> value) {
  // Of an unknown key nobody can tell whether it changes, so the answer is true.
  if (!HasKey(key)) return true;
  const auto found = entries.find(key);
  if (!value) return found != entries.end() && (entries.erase(found), true);
  if (found != entries.end() && found->second == *value) return false;
  AddEntry(key, *value);
  return true;
}

void KnownNodes::DeleteRange(std::string_view from, std::string_view before) {
  // The marks in `nodes` and `keys` stay, so what was deleted is known to be absent. If the bounds
  // were reversed, erase would get an invalid range.
  if (from < before) entries.erase(entries.lower_bound(from), entries.lower_bound(before));
}
