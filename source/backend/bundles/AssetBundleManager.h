#pragma once

#include <string>

#include "backend/bundles/AssetBundle.h"
#include "engine/Callback.h"
#include "foundation/Singleton.h"

// Packages of the content server, kept on this device by their hash. None are served yet.
class AssetBundleManager final : public Singleton<AssetBundleManager> {
 public:
  bool isInitialized = false;
  // The additional rooms were offered in this run.
  bool checkAdditionalDataInInit = false;

  // Tells how much is there, 0 to 1, each frame; the last call comes with 1 and the package, or
  // without one when it failed. A package that is kept already needs no network.
  void DownloadBundle(const std::string& address, const std::string& hash,
                      Callback<float, const AssetBundle*> onComplete);
  static std::string GetPlatformName();
};
