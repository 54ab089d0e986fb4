/*
 * Runs the updates of tables and fonts on top of AssetBundleManager. Update loads the manifest,
 * then the packages with tables, then the pictures of rooms, each step waiting for the one before.
 * Fonts go their own way through StoredBundle, which remembers address and hash between runs. The
 * routines run on the manager, and their results reach the caller through Reply or a callback.
 */
#include "backend/bundles/DataBundles.h"

#include <memory>
#include <vector>

#include "backend/bundles/AssetBundleManager.h"
#include "backend/bundles/StoredBundle.h"
#include "engine/Log.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "vaza/rooms/ClientRoomData.h"

void DataBundles::ReFetchAssetBundleManifest(Callback<bool> onDone) {
  AssetBundleManager::Instance()->Init(AssetBundleManager::AddressOf(AssetBundleManager::GetPlatformName()),
                                       std::move(onDone));
}

namespace {

// All at once. True when each of them has come.
Routine<bool> FetchTables(Callback<int, int> onProgress) {
  AssetBundleManager* manager = AssetBundleManager::Instance();
  std::vector<std::pair<std::string, std::string>> wanted;
  // Copied out of the manifest, which another load may replace while the downloads run.
  for (const auto& [name, hash] : manager->Manifest)
    if (name.find(AssetBundleManager::DATA) != name.npos) wanted.emplace_back(name, hash);
  struct Progress {
    int ended = 0, taken = 0;
  };
  // Shared by the callbacks and the waiting routine. With three packages of which one fails, it
  // ends at ended 3 and taken 2, and the answer is false.
  const auto progress = std::make_shared<Progress>();
  const int count = static_cast<int>(wanted.size());
  for (const auto& [name, hash] : wanted) {
    const std::string address = AssetBundleManager::AddressOf(name);
    const auto take = [=](float part, const AssetBundle* bundle) {
      if (part < 1) return;
      // Counted before the check for a package, else one failure would keep the routine waiting
      // forever.
      ++progress->ended;
      if (!bundle) return;
      Core::Instance()->LoadBundleData(address, hash, *bundle);
      Log::Debug("[Core] OnABDownloadFinish, uri = " + address);
      onProgress(++progress->taken, count);
    };
    manager->DownloadBundle(address, hash, {manager, take});
  }
  // With no packages wanted, 0 equals 0: the wait is over at once and the answer is true.
  co_await Until([=] { return progress->ended == count; });
  co_return progress->taken == count;
}

// The tables may tell of new rooms: their pictures come last, and those of an earlier run without a network, too.
Routine<> FetchAll(Callback<int, int> onProgress, Callback<bool> onEnd) {
  const Reply<bool> hasManifest;
  DataBundles::ReFetchAssetBundleManifest(hasManifest.To(AssetBundleManager::Instance()));
  co_await Until(hasManifest);
  bool isWhole = false;
  // Without a manifest the tables are skipped and the answer stays false, but the pictures are
  // still loaded.
  if (*hasManifest) isWhole = co_await FetchTables(std::move(onProgress));
  const Reply<> havePictures;
  ClientRoomData::Instance().LoadExtensionAsset(havePictures.To(AssetBundleManager::Instance()));
  co_await Until(havePictures);
  onEnd(isWhole);
}

}  // namespace

Reply<bool> DataBundles::Update(Callback<int, int> onProgress) {
  AssetBundleManager* manager = AssetBundleManager::Instance();
  // Returned while still empty; FetchAll fills it at its end.
  const Reply<bool> isWhole;
  manager->StartRoutine(FetchAll(std::move(onProgress), isWhole.To(manager)));
  return isWhole;
}

// The first key is also the package's name in the manifest, which is why addressKey is passed as a
// name below.
StoredBundle DataBundles::Fonts() { return {"font", "font_hash"}; }

const AssetBundle* DataBundles::OpenKeptFonts() { return Fonts().OpenKept(); }

void DataBundles::CheckAndDownloadFontAssets(Callback<float, const AssetBundle*> onProgress) {
  const StoredBundle font = Fonts();
  AssetBundleManager* manager = AssetBundleManager::Instance();
  const bool isInUse = Settings::Get().extensionFontLoaded && !font.IsOutOfDate(font.addressKey);
  if (isInUse) return onProgress(1, nullptr);
  // Kept fonts do without the manifest: as long as it names no newer hash, Fetch opens them from
  // this device.
  if (manager->isInitialized || font.OpenKept()) return font.Fetch(font.addressKey, std::move(onProgress));
  ReFetchAssetBundleManifest({manager, [font, onProgress](bool isLoaded) {
                                if (!isLoaded) return onProgress(1, nullptr);
                                font.Fetch(font.addressKey, onProgress);
                              }});
}
