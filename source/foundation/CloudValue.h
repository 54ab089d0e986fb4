#pragma once

#include <string>
#include <type_traits>
#include <vector>

// A value for the cloud, as JSON, and its path. A member of the live player's three parts, or one of
// the parts as a whole, finds both by itself:
//   BackendManager::UpdatePlayerData({&record.decorItemBought, &record.decorItemLevel}, {}, true);
struct CloudValue {
  template <class T>
    requires(!std::is_same_v<T, char>)
  CloudValue(const T* member) : CloudValue(member, sizeof(T)) {}
  CloudValue(std::string path, std::string json) : path(std::move(path)), json(std::move(json)) {}

  std::string path;  // "private/ag" below the player's node
  std::string json;

 private:
  CloudValue(const void* member, std::size_t size);
};
using CloudValues = std::vector<CloudValue>;
