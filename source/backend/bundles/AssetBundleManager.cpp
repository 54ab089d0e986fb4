/*
 * Gets packages and the list of their hashes, from files that came with the game or over HTTP, and
 * stores what arrives by its hash. Init fills Manifest, whose hashes callers pass on to
 * DownloadBundle. That looks among the packages opened in this run, then in the cache folder, and
 * only then sends a request. Callbacks may run before the method that was given them returns.
 */
#include "backend/bundles/AssetBundleManager.h"

#include <algorithm>

#include "backend/cloud/BackendManager.h"
#include "backend/http/HttpClient.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Classes.h"
#include "engine/DiskWriter.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Vault.h"
#include "shell/Settings.h"

template struct Registered<AssetBundleManager>;

namespace {

constexpr float timeOut = 15;

// Half of the 64 hexadecimal digits; FileOf accepts just this length.
std::string HashOf(const std::string& archive) { return Vault::Sha256(archive).substr(0, 32); }

// Outside the preferences, which a new game deletes. A hash is a plain name, else nothing is kept.
std::string FileOf(const std::string& hash) {
  // Hashes also come from the manifest and the preferences, so anything that could lead to another
  // folder, such as "../x", gives no path.
  const bool isHash = hash.size() == 32 && hash.find_first_not_of("0123456789abcdef") == hash.npos;
  return isHash ? Files::Cache() + "/bundles/" + hash : std::string();
}

bool IsBroughtAlong() { return Settings::Get().targetPlatform != TargetPlatform::GooglePlay; }
bool IsReachable() { return IsBroughtAlong() || BackendManager::IsUsed(); }

}  // namespace

std::string AssetBundleManager::GetPlatformName() { return "StandaloneLinux"; }

std::string AssetBundleManager::GetBundleLocalPath(const std::string& name) {
  return Files::Built() + "/bundles/" + (name == GetPlatformName() ? MANIFEST : name);
}

// For "font" this is a file path, an address on the server, or "StandaloneLinux/font" when the
// cloud isn't used.
std::string AssetBundleManager::AddressOf(const std::string& name) {
  if (IsBroughtAlong()) return GetBundleLocalPath(name);
  return BackendManager::IsUsed() ? WebRequestManager::GetAssetBundleUriVPS() + name : GetPlatformName() + "/" + name;
}

void AssetBundleManager::Send(const std::string& address, Callback<float> onProgress,
                              Callback<const HttpAnswer&> onDone) {
  if (!IsBroughtAlong())
    return HttpClient::Instance()->Send({.address = address, .timeOut = timeOut, .onProgress = std::move(onProgress)},
                                        std::move(onDone));
  // A local file is put into the form of an HTTP answer, so callers treat both alike. It arrives
  // within this call and without progress.
  const auto file = Files::Read(address);
  onDone(file ? HttpAnswer{.status = 200, .body = *file} : HttpAnswer{.error = "there is no such file"});
}

// --- The manifest

std::string AssetBundleManager::GetAssetBundleHash(const std::string& name) const {
  const auto hash = Manifest.find(name);
  return hash == Manifest.end() ? "" : hash->second;
}

void AssetBundleManager::Init(const std::string& address, Callback<bool> onDone) {
  // Without a source, a list that was loaded before still counts as success.
  if (!IsReachable()) return onDone(!Manifest.empty());
  StartRoutine(LoadManifest(address, std::move(onDone)));
}

Routine<> AssetBundleManager::LoadManifest(std::string address, Callback<bool> onDone) {
  // A second call waits here for the first and then loads the list again.
  co_await While([this] { return fetching; });
  fetching = true;
  Send(address, {}, {this, [this, address, onDone](const HttpAnswer& answer) {
                       onDone(TakeManifest(answer, address));
                       // Reset after the callback, so a waiting load doesn't start before the
                       // caller has dealt with this list.
                       fetching = false;
                     }});
}

bool AssetBundleManager::TakeManifest(const HttpAnswer& answer, const std::string& address) {
  std::map<std::string, std::string> read;
  const Failure failure = FailureOf(answer);
  // Either way an empty text means success: the failure's first message, or what the JSON reader
  // complains of.
  const std::string error = failure ? failure.messages.front() : Json::Read(answer.body, read);
  if (!error.empty()) return Log::Warning("Asset Bundle Init Manifest error : " + error), false;
  // Read into a map of its own first, so a broken answer leaves the old list whole.
  Manifest = std::move(read);
  isInitialized = true;
  Preferences::SetText(MANIFEST, address);
  return true;
}

// --- Packages

bool AssetBundleManager::IsVersionCached(const std::string& address, const std::string& hash) const {
  return kept.contains({address, hash}) || (!FileOf(hash).empty() && Files::Exists(FileOf(hash)));
}

const AssetBundle* AssetBundleManager::Open(const std::string& address, const std::string& hash,
                                            const std::string& archive) {
  if (const auto known = kept.find({address, hash}); known != kept.end()) return &known->second;
  // The name is what follows the last slash. Without one, npos + 1 wraps to 0 and the whole
  // address is taken.
  AssetBundle bundle = AssetBundle::Read(address.substr(address.rfind('/') + 1), archive);
  bundle.hash = hash;
  // Entries of a std::map don't move when others are added, so the pointers given out earlier stay
  // good.
  return bundle.name.empty() ? nullptr : &(kept[{address, hash}] = std::move(bundle));
}

const AssetBundle* AssetBundleManager::OpenKept(const std::string& address, const std::string& hash) {
  if (const auto known = kept.find({address, hash}); known != kept.end()) return &known->second;
  const std::string file = FileOf(hash);
  const auto archive = file.empty() ? std::nullopt : Files::Read(file);
  if (!archive) return nullptr;
  // The content is hashed again, since the file's name only says what it should hold.
  if (HashOf(*archive) == hash) return Open(address, hash, *archive);
  Log::Warning("[AssetBundleManager] " + address + " was damaged on this device, and has to be had again");
  Files::Delete(file);
  return nullptr;
}

void AssetBundleManager::DownloadBundle(const std::string& address, const std::string& hash,
                                        Callback<float, const AssetBundle*> onComplete) {
  // The callback isn't called at all in this case.
  if (address.empty()) return;
  // An empty hash finds nothing here, because packages are stored under the hash of their content,
  // so it leads on to a request.
  if (const AssetBundle* bundle = OpenKept(address, hash)) return onComplete(1, bundle);
  if (!IsReachable()) return onComplete(1, nullptr);
  // Listeners take 1 for the end, so progress stops at 0.99 until the package has been checked and
  // opened.
  Send(address, {this, [onComplete](float part) { onComplete(std::min(part, 0.99f), nullptr); }},
       {this, [this, address, hash, onComplete](const HttpAnswer& answer) {
          // What isn't what the manifest promised is never unpacked.
          const std::string arrived = HashOf(answer.body);
          const bool isRight = !answer.HasFailed() && (hash.empty() || arrived == hash);
          const AssetBundle* bundle = isRight ? Open(address, arrived, answer.body) : nullptr;
          if (!bundle) Log::Warning("[AssetBundleManager] " + address + " can't be loaded " + answer.error);
          // Only a package that could be opened is written, under the name by which OpenKept looks
          // for it in a later run.
          if (bundle) DiskWriter::Write(FileOf(arrived), answer.body);
          onComplete(1, bundle);
        }});
}
