/*
 * Picks which piece of news to show at home and prepares what its window needs. Init reads the
 * list from the remote configuration once a run and then fetches the window templates.
 * ShouldShowAnyAnnouncement must come first, as it stores the chosen key that
 * ShowCurrentAnnouncement, Current and Close work with. Showing may first download furniture, and
 * ends in Open or GiveUp. What was seen lies in the player's private data, so it outlasts the run.
 */
#include "events/announcements/AnnouncementManager.h"

#include <algorithm>
#include <exception>
#include <vector>

#include "backend/bundles/AssetBundle.h"
#include "backend/bundles/StoredBundle.h"
#include "backend/cloud/BackendManager.h"
#include "backend/config/RemoteConfigManager.h"
#include "engine/Classes.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/TemplateReader.h"
#include "engine/Templates.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/Settings.h"
#include "shell/windows/WindowManager.h"

template struct Registered<AnnouncementManager>;

AnnouncementManager& Announcements() { return *Core::Instance()->announcementManager; }

namespace {

OrderedMap<std::string, AnnouncementProgress>& Progress() {
  return SaveManager::privateData().announcementProgressDict;
}

std::string Window(const AnnouncementData& data) { return "News/" + data.prefabName; }

// Of the furniture that it gives: rows and pictures for lists.
std::vector<std::string> PackagesOf(const AnnouncementData& data) {
  // The parameter may mix several rewards between "|"; those without "free_decor" need no download
  // and are dropped before parsing.
  std::vector<std::string> pieces = Utilities::Split(data.buttonTaskParameter, "|"), packages;
  std::erase_if(pieces, [](const std::string& reward) { return reward.find("free_decor") == reward.npos; });
  for (const FreeDecorData::FreeDecorReward& piece : FreeDecorData::ParseFreeDecorReward(pieces)) {
    if (piece.categoryIdx < 0) continue;
    // Category 3 with variant 2 asks for "3-2_data" and "3-2_preview".
    const std::string id = std::to_string(piece.categoryIdx) + "-" + std::to_string(piece.variantIdx);
    packages.insert(packages.end(), {id + "_data", id + "_preview"});
  }
  return packages;
}

// One with a version or a requirement that can't be read would fail whenever it is asked.
bool IsSound(const std::string& key, const AnnouncementData& data) {
  try {
    // The answer doesn't matter here, only whether asking throws. News that are merely not due yet
    // pass.
    data.IsAnnouncementReady();
    return true;
  } catch (const std::exception& wrong) {
    Log::Error("[AnnouncementManager] " + key + " can't be read: " + wrong.what());
    return false;
  }
}

}  // namespace

void AnnouncementData::Describe(Fields& f) {
  f("prefabName", prefabName)("requirement", requirement)("textDict", textDict)("buttonTaskString", buttonTaskString);
  f("buttonTaskParameter", buttonTaskParameter)("startDate", startDate)("endDate", endDate);
  f("minVersionGooglePlay", minVersionGooglePlay)("showDaily", showDaily);
}

// All is asked, so that IsSound meets what can't be read.
bool AnnouncementData::IsAnnouncementReady() const {
  const DateTime now = outside->now();
  const int room = CurrentRoom();
  const bool isNewEnough = Utilities::IsCurrentVersionEnough(minVersionGooglePlay);
  const bool isMeant = requirement.empty() || Utilities::CheckRequirements(room, Utilities::Split(requirement, "|"));
  // The start belongs to the span and the end doesn't, so news that end when others start don't
  // overlap.
  return isNewEnough && isMeant && now >= startDate && now < endDate;
}

// --- What there is

void AnnouncementManager::Init() {
  // The flag is set only after a successful read, so an empty or broken text is tried again at the
  // next call. The templates are asked for on each call, because their fetch has a guard of its
  // own.
  if (!initialized)
    AssignAnnouncements(BackendManager::Instance()->rcManager->GetStringValue(
        Settings::isDebugBuild() ? RemoteConfigManager::RC_ANNOUNCEMENT_DATA_DEBUG
                                 : RemoteConfigManager::RC_ANNOUNCEMENT_DATA));
  GetAnnouncementData();
}

// What was seen of news that are gone is forgotten.
void AnnouncementManager::AssignAnnouncements(const std::string& json) {
  if (json.empty()) return;
  OrderedMap<std::string, AnnouncementData> all;
  if (const std::string error = Json::Read(json, all); !error.empty())
    return Log::Error("[AnnouncementManager] The news can't be read: " + error);
  announcements.clear();
  // News that fail the check can't be shown, but their progress is still kept below, since that
  // loop goes through all keys. Corrected news under the same key therefore remember whether they
  // were seen.
  for (const auto& [key, data] : all)
    if (IsSound(key, data)) announcements[key] = data;

  OrderedMap<std::string, AnnouncementProgress> progress;
  // A key without a record gets a fresh one here, which counts as not seen.
  for (const auto& [key, data] : all) progress[key] = Progress()[key];
  Progress() = progress;
  initialized = true;
}

void AnnouncementManager::GetAnnouncementData() {
  // Each visit gives news whose furniture couldn't be had another chance, even when the templates
  // need no new fetch.
  failed.clear();
  if (!initialized || announcements.empty() || isFetchingTemplates) return;
  isFetchingTemplates = true;
  const StoredBundle templates{"announcement", "announcement_hash"};
  templates.Fetch(ANNOUNCEMENT_ASSETBUNDLE_KEY, {this, [this](float progress, const AssetBundle* bundle) {
                                                   if (progress < 1) return;
                                                   if (bundle) ReadTemplates(*bundle);
                                                   // After a success the flag stays set, which keeps
                                                   // later visits from fetching again. After a failure
                                                   // it is cleared, so the next visit can retry.
                                                   isFetchingTemplates = bundle != nullptr;
                                                 }});
}

void AnnouncementManager::ReadTemplates(const AssetBundle& bundle) {
  for (const auto& [path, text] : bundle.texts) {
    // "Spring.txt" becomes "Spring" and is added as "Windows/News/Spring", the same path that
    // IsDue looks up for a prefabName of "Spring".
    const std::string name = path.substr(0, path.rfind('.'));
    // Each template has its own try: a broken one is logged and the rest still load. News without
    // a template are held back by IsDue.
    try {
      TemplateReader reader(path, text);
      SceneObject* tree = reader.ReadTemplate(name);
      reader.Finish();
      Templates::Add("Windows/News/" + name, tree);
    } catch (const std::exception& wrong) {
      Log::Error(std::string("[AnnouncementManager] ") + wrong.what());
    }
  }
  areThere = true;
}

// --- What is due

bool AnnouncementManager::IsDue(const std::string& key, const AnnouncementData& data) const {
  if (key == failed || !data.IsAnnouncementReady() || !Templates::Find("Windows/" + Window(data))) return false;
  const AnnouncementProgress& seen = Progress()[key];
  // Daily news compare calendar dates, not hours: seen at 23:50, they are due again ten minutes
  // later. Others are due until they were closed once.
  return data.showDaily ? seen.lastShow.Date() != outside->now().Date() : !seen.alreadyShow;
}

bool AnnouncementManager::ShouldShowAnyAnnouncement() {
  const auto due =
      std::ranges::find_if(announcements, [this](const auto& entry) { return IsDue(entry.first, entry.second); });
  if (due == announcements.end()) return false;
  // The key is kept, not a pointer, and Current looks it up each time. When nothing is due, the
  // former key stays.
  current = due->first;
  return true;
}

void AnnouncementManager::ShowCurrentAnnouncement() {
  const std::vector<std::string> packages = PackagesOf(Current());
  // News without furniture open at once and never pass through the fetching state.
  if (packages.empty()) return Open();
  isFetching = true;
  const Callback<> giveUp{this, &AnnouncementManager::GiveUp};
  FreeDecorData::Instance()->DownloadFreeDecorAsset(packages, {this, &AnnouncementManager::Open}, giveUp, giveUp, true);
}

void AnnouncementManager::Open() {
  isFetching = false;
  Windows().ShowWindow(Window(Current()));
}

void AnnouncementManager::GiveUp() {
  isFetching = false;
  // One key is remembered, and IsDue skips it until the next visit clears it. Other news can still
  // be picked meanwhile.
  failed = current;
}

void AnnouncementManager::Close() {
  AnnouncementProgress& seen = Progress()[current];
  // Both marks are set whatever showDaily says, so the record still fits if the operators change
  // that flag later.
  seen.alreadyShow = true;
  seen.lastShow = outside->now();
  SaveManager::SaveGame();
}

// The start doesn't wait long for the configuration.
static void HearNews() {
  RemoteConfigManager& remote = *BackendManager::Instance()->rcManager;
  // Init runs only on fresh values. If the fetch brings none, nothing is read in this visit and
  // the next one asks again.
  if (remote.IsNew()) return Announcements().Init();
  remote.FetchData({&Announcements(), [](bool isNew) {
                      if (isNew) Announcements().Init();
                    }});
}
static const Feature announcementsFeature("announcements", {.onHomeOnline = &HearNews});
