#pragma once

#include <string>

#include "engine/Callback.h"

struct AssetBundle;

// A package as its user remembers it: two entries of the preferences tell where it came from and in
// which version.
//   const StoredBundle art{"decor_3", "decor_hash_3"};
struct StoredBundle {
  std::string addressKey;
  std::string hashKey;

  std::string Address() const;
  std::string Hash() const;
  // The one that lies on this device; none when it isn't there, or is damaged.
  const AssetBundle* OpenKept() const;
  // There is a newer version.
  bool IsOutOfDate(const std::string& bundle) const;
  // Hands over the newest version, which it remembers once it has come; without a list of packages
  // the one that is kept. Tells how much is there, 0 to 1, and in the end 1 with the package, or
  // without one when there is none to be had.
  void Fetch(const std::string& bundle, Callback<float, const AssetBundle*> onProgress) const;
  // Notes where it came from, and in which version.
  void Remember(const std::string& address, const std::string& hash) const;
};
