/*
 * Holds the kit's player profile and turns it into XML or JSON and back. One profile at a time is
 * current; the functions given to kitProfile read it and answer with zeros or empty statistics
 * when there is none. Item counts start from firstItems, which has to be filled before an item
 * without a stored count is asked for. Both formats share the helpers for optional dates, while
 * the refill of lives is handed to TrueTime.
 */
#include "spare/CurrentUser.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/OrderedMap.h"
#include "engine/Xml.h"

RunState<std::vector<CurrentUser::InitialItem>> CurrentUser::firstItems;

namespace {

RunState<std::shared_ptr<CurrentUser>> current;

// Looks through the scene's list and throws for an item that isn't there, which Item and IsEmpty
// pass on to their callers.
int FirstCount(ItemID item) {
  for (const CurrentUser::InitialItem& first : *CurrentUser::firstItems)
    if (first.type == item) return first.initialCount;
  throw std::out_of_range("no new profile has the item " + std::to_string(static_cast<int>(item)));
}

// Where classes of the game would show the kit's profile.
const KitProfile& answering = kitProfile = {.item = [](ItemID item) { return *current ? (*current)->Item(item) : 0; },
                                            .level = [](int number) -> KitProfile::LevelStatistic {
                                              // Asking for a level that has no statistics yet adds
                                              // an entry with fresh ones to the profile.
                                              return *current ? (*current)->sessions[number] : User::LevelStatistic();
                                            },
                                            .sessionCount = [] { return *current ? (*current)->sessionCount : 0; }};

// --- Dates are stored as their ticks, and only when they are set.

void SetDate(XmlElement xml, const char* attribute, const std::optional<DateTime>& date) {
  // An unset date leaves no attribute behind, so GetDate can tell "not set" from a stored tick
  // count of 0.
  if (date) xml.Set(attribute, date->ticks);
}

std::optional<DateTime> GetDate(XmlElement xml, const char* attribute) {
  if (!xml.Has(attribute)) return {};
  return DateTime(xml.Get<std::int64_t>(attribute));
}

// The shape of the JSON text, between it and a CurrentUser. Dates share one map under their keys,
// and items are written as the numbers of their enum, so renumbering ItemID would change what
// stored texts mean.
struct JsonProfile {
  std::string name, device;
  OrderedMap<std::string, std::int64_t> life;
  std::map<int, int> inventory, score;

  void Describe(Fields& f) { f("name", name)("device", device)("life", life)("inventory", inventory)("score", score); }
};

void SetDate(JsonProfile& profile, const char* key, const std::optional<DateTime>& date) {
  if (date) profile.life[key] = date->ticks;
}

std::optional<DateTime> GetDate(const JsonProfile& profile, const char* key) {
  if (!profile.life.contains(key)) return {};
  return DateTime(profile.life.at(key));
}

void Read(XmlElement xml, CurrentUser& user) {
  user.lastSave = GetDate(xml, "lastSave");
  user.userID = xml.Get<std::string>("id");
  user.hardwareID = xml.Get<std::string>("device");
  user.name = xml.Get<std::string>("name");
  for (const XmlElement item : xml.Child("inventory").Children())
    user.SetItem(static_cast<ItemID>(item.Get<int>("item")), item.Get<int>("count"));
  for (const XmlElement session : xml.Child("sessions").Children()) {
    const auto statistic = User::LevelStatistic::Deserialize(session);
    user.sessions[session.Get<int>("level")] = statistic;
    // The count isn't stored itself but summed up again: levels played 3 and 2 times give 5.
    user.sessionCount += statistic.totalCount;
  }
  user.lifeSystem->nextLifeTime = GetDate(xml.Child("life"), "time");
  user.lifeSystem->unlimitedLivesEnd = GetDate(xml.Child("life"), "unlimited");
}

}  // namespace

CurrentUser* CurrentUser::main() { return current->get(); }

void CurrentUser::SetMain(std::shared_ptr<CurrentUser> user) {
  *current = std::move(user);
  // Null is allowed and leaves no current profile, so there is nothing to schedule.
  if (*current) TrueTime::Schedule((*current)->lifeSystem);
}

CurrentUser::CurrentUser() : lifeSystem(std::make_shared<LifeSystemTask>(this)), hardwareID(Device::Model()) {}

int CurrentUser::Item(ItemID item) {
  const auto found = inventory.find(item);
  // The first question about an item stores its starting count, and later ones read the stored
  // value. With a starting count of 3 it gives 3, and after SetItem with 1 it gives 1. FirstCount
  // runs before the entry is made, so an unknown item throws without leaving a 0 behind.
  return found != inventory.end() ? found->second : inventory[item] = FirstCount(item);
}

bool CurrentUser::IsEmpty() const {
  // Items nobody asked for aren't in the inventory and count as unspent. Any difference from the
  // starting count matters, so 6 instead of 5 makes the profile not empty, just as 4 does.
  return level() <= 1 && std::all_of(inventory.begin(), inventory.end(),
                                     [](const auto& item) { return item.second == FirstCount(item.first); });
}

// The names of elements and attributes must match those in Read. Only items already in the
// inventory are written; the others get their starting count when they are asked for after
// loading.
std::string CurrentUser::Serialize() const {
  const XmlDocument document("user");
  XmlElement xml = document.Root();
  SetDate(xml, "lastSave", lastSave);
  xml.Set("id", userID);
  xml.Set("device", hardwareID);
  xml.Set("name", name);
  const XmlElement life = xml.Add("life");
  SetDate(life, "time", lifeSystem->nextLifeTime);
  SetDate(life, "unlimited", lifeSystem->unlimitedLivesEnd);
  XmlElement items = xml.Add("inventory");
  for (const auto& [item, count] : inventory) {
    XmlElement entry = items.Add("item");
    entry.Set("item", static_cast<int>(item));
    entry.Set("count", count);
  }
  XmlElement levels = xml.Add("sessions");
  for (const auto& [number, statistic] : sessions) {
    XmlElement entry = levels.Add("session");
    entry.Set("level", number);
    statistic.Serialize(entry);
  }
  return document.Write();
}

std::shared_ptr<CurrentUser> CurrentUser::Deserialize(const std::string& xml) {
  try {
    const XmlDocument document = XmlDocument::Parse(xml);
    auto user = std::make_shared<CurrentUser>();
    Read(document.Root(), *user);
    // Scheduled after Read, so the refill starts with the stored dates.
    TrueTime::Schedule(user->lifeSystem);
    return user;
  } catch (const std::exception& error) {
    Log::Error(std::string("[CurrentUser] ") + error.what());
    // The half-filled user is dropped here, so the caller gets either all that was read or a fresh
    // profile, but not null.
    return std::make_shared<CurrentUser>();
  }
}

// Leaves out the user's id, the last save and all statistics but the best score, so a profile that
// went through JSON doesn't have them.
std::string CurrentUser::SerializeJSON() const {
  JsonProfile profile{name, hardwareID};
  SetDate(profile, "time", lifeSystem->nextLifeTime);
  SetDate(profile, "unlimited", lifeSystem->unlimitedLivesEnd);
  for (const auto& [item, count] : inventory) profile.inventory[static_cast<int>(item)] = count;
  for (const auto& [number, statistic] : sessions) profile.score[number] = statistic.bestScore;
  return Json::Write(profile);
}

std::shared_ptr<CurrentUser> CurrentUser::DeserializeJSON(const std::string& json) {
  JsonProfile profile;
  const std::string error = Json::Read(json, profile);
  // Unlike Deserialize, a bad text goes to the caller as an exception, before a profile is made.
  if (!error.empty()) throw std::invalid_argument(error);
  auto user = std::make_shared<CurrentUser>();
  user->name = profile.name;
  user->hardwareID = profile.device;
  user->lifeSystem->nextLifeTime = GetDate(profile, "time");
  user->lifeSystem->unlimitedLivesEnd = GetDate(profile, "unlimited");
  for (const auto& [item, count] : profile.inventory) user->SetItem(static_cast<ItemID>(item), count);
  // Makes the level's entry with just its best score. The session count stays 0, as there are no
  // totals to sum.
  for (const auto& [number, score] : profile.score) user->sessions[number].bestScore = score;
  // The refill isn't scheduled here; SetMain does that once the profile becomes the current one.
  return user;
}
