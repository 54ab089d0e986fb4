#include "backend/bundles/DataBundles.h"

#include <memory>
#include <vector>

#include "backend/bundles/AssetBundleManager.h"
#include "backend/bundles/StoredBundle.h"
#include "engine/Log.h"
#include "shell/Core.h"
#include "shell/Settings.h"

RunState<Event<>> DataBundles::OnABDataFinishDownloadEvent;

namespace {

struct Group {
  std::size_t left;
  bool isWhole = true;
};

}  // namespace

void DataBundles::ReFetchAssetBundleManifest(Callback<bool> onDone) {
  AssetBundleManager::Instance()->Init(AssetBundleManager::AddressOf(AssetBundleManager::GetPlatformName()),
                                       std::move(onDone));
}

void DataBundles::DownloadAssetBundleData(Callback<int> onStart, Callback<bool> onEnd) {
  ReFetchAssetBundleManifest({AssetBundleManager::Instance(), [onStart, onEnd](bool isLoaded) {
                                if (isLoaded) return FetchAssetBundleData(onStart, onEnd);
                                onStart(-1);
                                onEnd(false);
                              }});
}

void DataBundles::FetchAssetBundleData(Callback<int> onStart, Callback<bool> onEnd) {
  AssetBundleManager* manager = AssetBundleManager::Instance();
  std::vector<std::pair<std::string, std::string>> wanted;
  for (const auto& [name, hash] : manager->Manifest)
    if (name.find(AssetBundleManager::DATA) != name.npos) wanted.emplace_back(name, hash);
  onStart(static_cast<int>(wanted.size()));
  if (wanted.empty()) return onEnd(true);

  const auto group = std::make_shared<Group>(Group{wanted.size()});
  for (const auto& [name, hash] : wanted) {
    const std::string address = AssetBundleManager::AddressOf(name);
    manager->DownloadBundle(address, hash,
                            {manager, [group, address, hash, onEnd](float part, const AssetBundle* bundle) {
                               if (part < 1) return;
                               if (bundle) {
                                 Core::Instance()->LoadBundleData(address, hash, *bundle);
                                 Log::Info("[Core] OnABDownloadFinish, uri = " + address);
                                 (*OnABDataFinishDownloadEvent)();
                               }
                               group->isWhole &= bundle != nullptr;
                               if (--group->left == 0) onEnd(group->isWhole);
                             }});
  }
}

StoredBundle DataBundles::Fonts() { return {"font", "font_hash"}; }

const AssetBundle* DataBundles::OpenKeptFonts() { return Fonts().OpenKept(); }

void DataBundles::CheckAndDownloadFontAssets(Callback<float, const AssetBundle*> onProgress) {
  const StoredBundle font = Fonts();
  AssetBundleManager* manager = AssetBundleManager::Instance();
  const bool isInUse = Settings::Get().extensionFontLoaded && !font.IsOutOfDate(font.addressKey);
  if (isInUse) return onProgress(1, nullptr);
  if (manager->isInitialized || font.OpenKept()) return font.Fetch(font.addressKey, std::move(onProgress));
  ReFetchAssetBundleManifest({manager, [font, onProgress](bool isLoaded) {
                                if (!isLoaded) return onProgress(1, nullptr);
                                font.Fetch(font.addressKey, onProgress);
                              }});
}
