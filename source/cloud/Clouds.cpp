#include "cloud/Clouds.h"

#include <algorithm>

#include "cloud/Ordered.h"
#include "cloud/Store.h"
#include "engine/Log.h"
#include "engine/Vault.h"

namespace {

using namespace std::chrono_literals;

constexpr auto betweenMeetings = 40ms, patience = 5000ms;
constexpr std::uint64_t newsLast = 30;  // beats; whoever misses more was given up long before

std::string Key(const std::string& cloud) { return "cloud/" + cloud; }

// Older clouds don't say this, and keep nothing in order.
constexpr const char* isOrdered = " ordered ";

// Numbers count within one cloud, whose steps come one after the other: each can be read before the next is there.
// With one count for all clouds, 8 could be there before 7, whose step still runs, and 7 would never be heard.
std::string NewsKey(const std::string& cloud, std::uint64_t number) {
  constexpr std::size_t digits = 15;
  const std::string text = std::to_string(number);
  return "news/" + cloud + "/" + std::string(digits - text.size(), '0') + text;
}

}  // namespace

void Clouds::Join() {
  id = Vault::RandomId().substr(0, 8);
  beats = told = oldNews = 0;
  kept = {id};
  others.clear();
  // What was told before concerns nobody here.
  for (const auto& [name, entry] : Entries()) {
    others[name] = {entry, Clock::now(), NewsKey(name, std::stoull(entry.substr(entry.rfind(' '))))};
    if (entry.find(isOrdered) == entry.npos) Ordered::Doubt(store);
  }
  store.Set(Key(id), Entry());
  ahead = store.Ahead();
}

// Its keeper, that it keeps lists in order, a number that rises, and how much its cloud has told.
std::string Clouds::Entry() const { return id + isOrdered + std::to_string(beats) + " " + std::to_string(told); }

std::map<std::string, std::string> Clouds::Entries() const {
  std::map<std::string, std::string> entries;
  store.ForEach(Key(""), "cloud0", 1000, [&entries](std::string_view key, std::string_view entry) {
    entries.emplace(key.substr(Key("").size()), entry);
  });
  entries.erase(id);
  return entries;
}

void Clouds::Tell(const News& news) {
  if (store.IsShared() && !news.IsEmpty()) store.Set(NewsKey(id, ++told), news.ToText());
}

void Clouds::HearLater(const News& news) {
  if (store.IsShared() && !news.IsEmpty()) unheard.push_back(news);
}

int Clouds::UntilMeeting() const {
  if (nextMeeting == Clock::time_point::max()) return -1;
  const auto left = std::chrono::ceil<std::chrono::milliseconds>(nextMeeting - Clock::now());
  return static_cast<int>(std::max<std::int64_t>(left.count(), 0));
}

bool Clouds::IsLate() const { return store.IsShared() && Clock::now() > nextBeat + patience / 2; }

bool Clouds::ShowUp() {
  nextMeeting = Clock::now() + betweenMeetings;
  if (!store.IsShared() || Clock::now() < nextBeat) return true;
  const auto start = Clock::now();
  ++beats;
  std::set<std::string> stillKept;
  store.Do([&] {
    stillKept.clear();
    for (const std::string& cloud : kept) {
      if (!store.Get(Key(cloud)).value_or("").starts_with(id + " ")) continue;
      store.Set(Key(cloud), Entry());
      stillKept.insert(cloud);
    }
  });
  kept = stillKept;
  ahead = store.Ahead();
  nextBeat = start + betweenBeats;
  ForgetOldNews();
  if (kept.contains(id)) return true;
  Log::Warning("[Clouds] The others took this cloud for gone; it joins them anew");
  Join();
  return false;
}

void Clouds::ForgetOldNews() {
  if (beats % newsLast != 0) return;
  store.DeleteRange(NewsKey(id, 0), NewsKey(id, oldNews));
  oldNews = told;
}

std::vector<News> Clouds::Hear() {
  if (!store.IsShared()) return {};
  const std::map<std::string, std::string> entries = Entries();
  // Who didn't look for a while can't tell how long an entry stood still.
  const bool wasAway = std::exchange(lastLook, Clock::now()) < Clock::now() - betweenBeats;
  std::erase_if(others, [&](const auto& other) { return !entries.contains(other.first); });
  for (const auto& [name, entry] : entries) {
    Other& other = others.try_emplace(name, Other{{}, {}, NewsKey(name, 0)}).first->second;
    if (std::exchange(other.entry, entry) != entry || wasAway) other.since = lastLook;
    // What follows a key is behind it with one more sign.
    store.ForEach(other.heard + '0', "news/" + name + "0", 10'000, [&](std::string_view key, std::string_view text) {
      other.heard = key;
      unheard.push_back(News::FromText(std::string(text)));
    });
  }
  return std::exchange(unheard, {});
}

bool Clouds::IsFirst() const {
  return std::ranges::none_of(others,
                              [this](const auto& other) { return other.first < id && !kept.contains(other.first); });
}

// Only the first of several gets it, and none when that cloud has come back.
bool Clouds::TakeOver(const std::string& cloud, const std::string& entry) {
  bool isFirst = false;
  store.Do([&] {
    isFirst = store.Get(Key(cloud)) == entry;
    if (!isFirst) return;
    store.Set(Key(cloud), Entry());
    if (entry.find(isOrdered) == entry.npos) Ordered::Doubt(store);
  });
  return isFirst;
}

std::vector<std::string> Clouds::Ended() {
  const Clock::time_point limit = Clock::now() - (store.IsShared() ? patience : 0ms);
  for (const auto& [name, other] : others)
    if (other.since <= limit && !kept.contains(name) && TakeOver(name, other.entry)) kept.insert(name);
  std::vector<std::string> ended(kept.begin(), kept.end());
  std::erase(ended, id);
  // A file has one cloud at a time. Once those before it are done, nobody else comes.
  if (ended.empty() && !store.IsShared()) nextMeeting = Clock::time_point::max();
  return ended;
}

void Clouds::Forget(const std::string& ended) {
  store.DeleteRange(NewsKey(ended, 0), "news/" + ended + "0");
  store.Delete(Key(ended));
  kept.erase(ended);
  others.erase(ended);
}
