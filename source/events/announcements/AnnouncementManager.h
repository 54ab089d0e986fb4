#pragma once

#include <string>
#include <utility>

#include "engine/Component.h"
#include "engine/DateTime.h"
#include "engine/OrderedMap.h"

class Fields;
struct AssetBundle;

// One piece of news, as the operators write it.
struct AnnouncementData {
  std::string prefabName;                         // its window in the package "announcement_v2"
  std::string requirement;                        // between "|"
  OrderedMap<std::string, std::string> textDict;  // by the name of a text in the window: a key, and "Fallback" its text
  std::string buttonTaskString;                   // "reward", "window", "link" or "decor_action"
  std::string buttonTaskParameter;
  DateTime startDate;
  DateTime endDate;
  std::string minVersionGooglePlay;
  bool showDaily = false;  // else once

  void Describe(Fields& f);
  // It runs, for this player.
  bool IsAnnouncementReady() const;
};

// Shows news at home, one after another. What there is comes with the remote configuration, how it looks with a
// package; what was seen stands in the player's record.
class AnnouncementManager final : public Component {
 public:
  static constexpr const char* ANNOUNCEMENT_ASSETBUNDLE_KEY = "announcement_v2";

  // Once the remote configuration is there, and with each visit home: reads the news and fetches their windows, once a
  // run. The values of the last run may have been read on another device, and would give their presents again.
  void Init();
  void AssignAnnouncements(const std::string& json);
  // They can be shown.
  bool AreThere() const { return areThere; }

  // Picks the first that is due.
  bool ShouldShowAnyAnnouncement();
  void ShowCurrentAnnouncement();
  // Furniture that it gives comes first, then its window opens. What can't be had waits for the next visit home.
  bool IsFetching() const { return isFetching; }
  const std::string& CurrentKey() const { return current; }
  const AnnouncementData& Current() const { return announcements.at(current); }
  // It was seen.
  void Close();

 private:
  void GetAnnouncementData();
  void ReadTemplates(const AssetBundle& bundle);
  void Open();
  void GiveUp();
  bool IsDue(const std::string& key, const AnnouncementData& data) const;

  OrderedMap<std::string, AnnouncementData> announcements;
  std::string current;
  std::string failed;
  bool initialized = false;
  bool isFetching = false;
  bool isFetchingTemplates = false;
  bool areThere = false;
};

AnnouncementManager& Announcements();
