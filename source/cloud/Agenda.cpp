#include "cloud/Agenda.h"

#include <algorithm>

#include "cloud/Store.h"

namespace {

constexpr const char* entries = "due/";
constexpr const char* behindEntries = "due0";
constexpr std::size_t digits = 15;  // so that the order of the keys is that of the times

std::string TimeOf(const std::string& name) { return "due-at/" + name; }

std::string Key(std::int64_t time, const std::string& name) {
  const std::string number = std::to_string(std::max<std::int64_t>(time, 0));
  return entries + std::string(digits - std::min(number.size(), digits), '0') + number + "/" + name;
}

}  // namespace

void Agenda::Set(const Entry& entry) {
  Remove(entry.name);
  const std::string key = Key(entry.time, entry.name);
  store.Set(key, entry.details);
  store.Set(TimeOf(entry.name), key);
}

void Agenda::Remove(const std::string& name) {
  isFirstKnown = false;
  const auto key = store.Get(TimeOf(name));
  if (!key) return;
  store.Delete(*key);
  store.Delete(TimeOf(name));
}

const Agenda::Entry& Agenda::First() {
  if (isFirstKnown) return first;
  first = {};
  if (const auto found = store.First(entries, behindEntries)) {
    const std::string key = found->first.substr(std::char_traits<char>::length(entries));
    first = {key.substr(digits + 1), std::stoll(key.substr(0, digits)), found->second};
  }
  isFirstKnown = true;
  return first;
}
