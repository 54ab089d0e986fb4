#include "backend/bundles/AssetBundleManager.h"

#include "engine/Classes.h"

static const Registered<AssetBundleManager> registered;

void AssetBundleManager::DownloadBundle(const std::string&, const std::string&,
                                        Callback<float, const AssetBundle*> onComplete) {
  onComplete(1, nullptr);
}

std::string AssetBundleManager::GetPlatformName() { return "StandaloneLinux"; }
