/*
 * Remembers one package in two preferences, its address and its hash, so that a later run can open
 * it without the manifest. Fetch prefers the kept package and downloads when that is out of date
 * or can't be opened.
 */
#include "backend/bundles/StoredBundle.h"

#include "backend/bundles/AssetBundleManager.h"
#include "engine/Preferences.h"

std::string StoredBundle::Address() const { return Preferences::GetText(addressKey); }
std::string StoredBundle::Hash() const { return Preferences::GetText(hashKey); }

const AssetBundle* StoredBundle::OpenKept() const {
  return AssetBundleManager::Instance()->OpenKept(Address(), Hash());
}

void StoredBundle::Remember(const std::string& address, const std::string& hash) const {
  Preferences::SetText(addressKey, address);
  Preferences::SetText(hashKey, hash);
}

// A package that the manifest doesn't name, or a manifest not loaded yet, counts as up to date.
bool StoredBundle::IsOutOfDate(const std::string& bundle) const {
  const std::string newest = AssetBundleManager::Instance()->GetAssetBundleHash(bundle);
  return !newest.empty() && newest != Hash();
}

void StoredBundle::Fetch(const std::string& bundle, Callback<float, const AssetBundle*> onProgress) const {
  AssetBundleManager& manager = *AssetBundleManager::Instance();
  const std::string newest = manager.GetAssetBundleHash(bundle);
  if (const AssetBundle* kept = IsOutOfDate(bundle) ? nullptr : OpenKept()) return onProgress(1, kept);
  // Nothing kept and no hash to ask for: it ends here without a package.
  if (newest.empty()) return onProgress(1, nullptr);
  const std::string address = AssetBundleManager::AddressOf(bundle);
  // Holds a copy of the keys, as this object may be gone by then. They change only once a package
  // has arrived, so a failed download leaves the old one remembered.
  const auto report = [=, keys = *this](float progress, const AssetBundle* arrived) {
    if (arrived) keys.Remember(address, newest);
    onProgress(progress, arrived);
  };
  manager.DownloadBundle(address, newest, {&manager, report});
}
