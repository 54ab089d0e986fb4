/*
 * Keeps the levels of an event as one parsed XML document and hands them out by index. Text comes
 * in through Fetch, out of a package, or straight through Read; both end in Take, which replaces
 * the document. Count and Design look up the "session" elements anew at each call, so an index
 * holds only until other text is taken in.
 */
#include "events/EventLevels.h"

#include <exception>
#include <stdexcept>

#include "backend/bundles/AssetBundleManager.h"
#include "backend/bundles/DataBundles.h"
#include "backend/bundles/StoredBundle.h"
#include "board/levels/LevelData.h"
#include "board/levels/LevelDesign.h"
#include "engine/Log.h"

void EventLevels::Fetch(const std::string& bundle, const std::string& file, const StoredBundle& keys) {
  // One fetch at a time: the flag falls once progress reaches 1, with or without a package, so a
  // failed fetch can be repeated.
  if (std::exchange(content->isFetching, true)) return;
  AssetBundleManager* manager = AssetBundleManager::Instance();
  const auto take = [content = content, file](float progress, const AssetBundle* arrived) {
    if (progress < 1) return;
    content->isFetching = false;
    if (!arrived) return;
    // `file` may be just a part of the path; the first match wins.
    for (const auto& [path, text] : arrived->texts)
      if (path.find(file) != path.npos) return Take(*content, text);
    Log::Warning("[EventLevels] The package " + arrived->name + " lacks " + file);
  };
  // Without the list of packages only an older one might be found.
  const auto fetch = [=](bool) { keys.Fetch(bundle, {manager, take}); };
  // `fetch` has its own copies of `bundle` and `keys`, since the list may arrive after this method
  // has returned.
  manager->isInitialized ? fetch(true) : DataBundles::ReFetchAssetBundleManifest({manager, fetch});
}

void EventLevels::Read(const std::string& text) { Take(*content, text); }

void EventLevels::Take(Content& content, const std::string& text) {
  try {
    // Parse throws before the assignment, so unreadable text leaves the earlier levels in place.
    content.document = XmlDocument::Parse(text);
  } catch (const std::exception& fault) {
    Log::Error(std::string("[EventLevels] They can't be read: ") + fault.what());
  }
}

int EventLevels::Count() const { return static_cast<int>(content->document.Root().Children("session").size()); }

std::shared_ptr<LevelDesign> EventLevels::Design(int index) const {
  const std::vector<XmlElement> sessions = content->document.Root().Children("session");
  // Indices start at 0, the message counts from 1: index 3 of three sessions is reported as level
  // 4.
  if (index < 0 || index >= static_cast<int>(sessions.size()))
    throw std::runtime_error("the event has no level " + std::to_string(index + 1));
  return LevelData::ParseDesign(sessions[static_cast<std::size_t>(index)]);
}
