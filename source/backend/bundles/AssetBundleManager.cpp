#include "backend/bundles/AssetBundleManager.h"

#include "engine/Classes.h"

static const Registered<AssetBundleManager> registered;

void AssetBundleManager::Init(const std::string&, Callback<bool> onDone) { onDone(!Manifest.empty()); }

std::string AssetBundleManager::GetAssetBundleHash(const std::string& name) const {
  const auto hash = Manifest.find(name);
  return hash == Manifest.end() ? "" : hash->second;
}

bool AssetBundleManager::IsVersionCached(const std::string& address, const std::string& hash) const {
  return kept.contains({address, hash});
}

void AssetBundleManager::DownloadBundle(const std::string& address, const std::string& hash,
                                        Callback<float, const AssetBundle*> onComplete) {
  const auto bundle = kept.find({address, hash});
  onComplete(1, bundle == kept.end() ? nullptr : &bundle->second);
}

std::string AssetBundleManager::AddressOf(const std::string& name) { return GetPlatformName() + "/" + name; }
std::string AssetBundleManager::GetPlatformName() { return "StandaloneLinux"; }
