#pragma once

#include <map>
#include <string>

#include "engine/Callback.h"

// The way to the cloud. There is none yet: it never starts, so callers take their offline roads.
class BackendManager {
 public:
  // Paths below the player's node, and their JSON texts.
  using RawData = std::map<std::string, std::string>;

  static BackendManager& Instance() {
    static BackendManager manager;
    return manager;
  }
  static constexpr bool IsInitialized = false;
  static constexpr bool IsOnline = false;
  static constexpr bool IsAuthLoggedIn = false;

  // Nothing is written, and nobody is called back, before the backend has started.
  void UpdatePlayerData(const RawData&, Callback<std::string> = {}, bool /*force*/ = false,
                        bool /*updatePrivateLastSaved*/ = true) {}
  void UpdatePlayerDataRaw(const RawData&, Callback<std::string> = {}, bool /*force*/ = false,
                           bool /*updatePrivateLastSaved*/ = true) {}
  void BackupToStorage() {}
};
