#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "foundation/kit/ItemID.h"
#include "spare/LifeSystemTask.h"
#include "spare/User.h"

// The profile that the kit's own counters and hearts show. Real progress is in PlayerData: this one
// exists only after developers cleared the data, and is stored nowhere.
class CurrentUser : public User {
 public:
  struct InitialItem {
    ItemID type;
    int initialCount;
  };
  // What a new profile has of each item; set by the scene.
  static RunState<std::vector<InitialItem>> firstItems;

  // The current profile, or none. A new one starts its refill of lives.
  static CurrentUser* main();
  static void SetMain(std::shared_ptr<CurrentUser> user);

  CurrentUser();
  CurrentUser(const CurrentUser&) = delete;
  CurrentUser& operator=(const CurrentUser&) = delete;

  // Throws for an item that no new profile has.
  int Item(ItemID item);
  void SetItem(ItemID item, int count) { inventory[item] = count; }

  bool CompareTo(const CurrentUser& other) const { return userID == other.userID && hardwareID == other.hardwareID; }
  void UpdateLevelStatistic(int levelNumber, const std::function<void(LevelStatistic&)>& logic) {
    logic(sessions[levelNumber]);
  }
  // Nothing reached and nothing spent yet.
  bool IsEmpty() const;

  // XML holds all; a text that can't be read gives a new profile.
  std::string Serialize() const;
  static std::shared_ptr<CurrentUser> Deserialize(const std::string& xml);
  // Of the levels, JSON holds only the best scores. Throws for a text that can't be read.
  std::string SerializeJSON() const;
  static std::shared_ptr<CurrentUser> DeserializeJSON(const std::string& json);

  std::shared_ptr<LifeSystemTask> lifeSystem;
  std::string userID;
  std::string hardwareID;
  std::map<ItemID, int> inventory;
  int sessionCount = 0;  // levels played, as counted when it was read
  std::optional<DateTime> lastSave;
};
