#pragma once

#include <map>
#include <string>
#include <utility>

#include "backend/bundles/AssetBundle.h"
#include "engine/Callback.h"
#include "foundation/Singleton.h"

struct HttpAnswer;

// Packages of the content server, kept on this device by their hash. The manifest names them all.
class AssetBundleManager final : public Singleton<AssetBundleManager> {
 public:
  static constexpr const char* MANIFEST = "manifest";  // preference: where the last one came from
  static constexpr const char* DATA = "data";          // in the name of packages with tables

  bool isInitialized = false;
  // The additional rooms were offered in this run.
  bool checkAdditionalDataInInit = false;

  // Loads the list of packages, once at a time; tells whether it is there. When it can't be loaded the
  // old one stays.
  void Init(const std::string& address, Callback<bool> onDone);
  // The newest hash of each package, by name; empty until the list of packages is loaded.
  std::map<std::string, std::string> Manifest;
  std::string GetAssetBundleHash(const std::string& name) const;

  // Tells how much is there, 0 to 1, each frame; the last call comes with 1 and the package, or
  // without one when it failed. A package that is kept already needs no network. An empty hash asks for what
  // the server has now; the package tells its own, by which it is kept.
  void DownloadBundle(const std::string& address, const std::string& hash,
                      Callback<float, const AssetBundle*> onComplete);
  // Whether there is a file of it. Only who opens it learns whether that is whole.
  bool IsVersionCached(const std::string& address, const std::string& hash) const;
  // One that is kept, at once; none when it isn't, or is damaged, which removes it.
  const AssetBundle* OpenKept(const std::string& address, const std::string& hash);
  // Where the newest version of a package is had from: builds for other stores bring their packages along.
  static std::string AddressOf(const std::string& name);
  static std::string GetPlatformName();

  // Those that were opened in this run, by address and hash.
  std::map<std::pair<std::string, std::string>, AssetBundle> kept;

 private:
  static std::string GetBundleLocalPath(const std::string& name);
  static void Send(const std::string& address, Callback<float> onProgress, Callback<const HttpAnswer&> onDone);
  Routine<> LoadManifest(std::string address, Callback<bool> onDone);
  bool TakeManifest(const HttpAnswer& answer, const std::string& address);
  // None when the archive is no package.
  const AssetBundle* Open(const std::string& address, const std::string& hash, const std::string& archive);

  bool fetching = false;
};
