#pragma once

#include <map>
#include <string>
#include <utility>

#include "backend/bundles/AssetBundle.h"
#include "engine/Callback.h"
#include "foundation/Singleton.h"

// Packages of the content server, kept on this device by their hash. None are served yet: there are
// only those that a test puts here.
class AssetBundleManager final : public Singleton<AssetBundleManager> {
 public:
  bool isInitialized = false;
  // The additional rooms were offered in this run.
  bool checkAdditionalDataInInit = false;

  // Loads the list of packages; tells whether it is there.
  void Init(const std::string& address, Callback<bool> onDone);
  // The newest hash of each package, by name; empty until the list of packages is loaded.
  std::map<std::string, std::string> Manifest;
  std::string GetAssetBundleHash(const std::string& name) const;

  // Tells how much is there, 0 to 1, each frame; the last call comes with 1 and the package, or
  // without one when it failed. A package that is kept already needs no network.
  void DownloadBundle(const std::string& address, const std::string& hash,
                      Callback<float, const AssetBundle*> onComplete);
  bool IsVersionCached(const std::string& address, const std::string& hash) const;
  // Where the newest version of a package is had from.
  static std::string AddressOf(const std::string& name);
  static std::string GetPlatformName();

  // By address and hash.
  std::map<std::pair<std::string, std::string>, AssetBundle> kept;
};
