/*
 * Keeps each planned entry under two keys: one begins with the time, so that the store's order
 * gives the earliest, and one has the name and leads to the first. Set and Remove change both
 * together and drop the remembered first entry, which First then reads again.
 */
#include "cloud/Agenda.h"

#include <algorithm>

#include "cloud/Store.h"

namespace {

constexpr const char* entries = "due/";
// '0' follows '/' directly, so this lies right behind all keys with "due/", while "due-at/" comes
// before them.
constexpr const char* behindEntries = "due0";
constexpr std::size_t digits = 15;  // so that the order of the keys is that of the times

std::string TimePath(const std::string& name) { return "due-at/" + name; }

std::string Key(std::int64_t time, const std::string& name) {
  // 1234 gives "due/000000000001234/NAME". A minus sign would break the order, so earlier times
  // count as 0.
  const std::string number = std::to_string(std::max<std::int64_t>(time, 0));
  return entries + std::string(digits - std::min(number.size(), digits), '0') + number + "/" + name;
}

Agenda::Entry Read(std::string_view key, std::string_view details) {
  key.remove_prefix(std::char_traits<char>::length(entries));
  return {std::string(key.substr(digits + 1)), std::stoll(std::string(key.substr(0, digits))), std::string(details)};
}

}  // namespace

void Agenda::Set(const Entry& entry) {
  Remove(entry.name);
  const std::string key = Key(entry.time, entry.name);
  store.Set(key, entry.details);
  store.Set(TimePath(entry.name), key);
}

void Agenda::Remove(const std::string& name) {
  isFirstKnown = false;
  const auto key = store.Get(TimePath(name));
  if (!key) return;
  store.Delete(*key);
  store.Delete(TimePath(name));
}

std::int64_t Agenda::TimeOf(const std::string& name) const {
  const auto key = store.Get(TimePath(name));
  return key ? Read(*key, {}).time : never;
}

const Agenda::Entry& Agenda::First() {
  if (isFirstKnown) return first;
  const auto found = store.First(entries, behindEntries);
  first = found ? Read(found->first, found->second) : Entry();
  isFirstKnown = true;
  return first;
}

std::vector<Agenda::Entry> Agenda::After(std::int64_t time) const {
  constexpr std::size_t most = 1'000'000;
  std::vector<Entry> later;
  // Begins at the next millisecond: an entry at exactly `time` isn't given.
  store.ForEach(Key(time + 1, ""), behindEntries, most,
                [&later](std::string_view key, std::string_view details) { later.push_back(Read(key, details)); });
  return later;
}
