#pragma once

#include <cstdint>
#include <string>

class Store;

// When this cloud first served each piece of free decoration in its present form. A game knows the newest
// time that it has seen, and fetches what came later.
class Publications {
 public:
  // The folder holds the packages and their manifest, which names the hash of each.
  Publications(Store& store, std::string folder) : store(store), folder(std::move(folder)) {}

  // At the start: what is new or changed is published now.
  void Note(std::int64_t now);
  // {"android": {"1-1_data": 1767225600000, ...}}: all devices get the same packages.
  std::string List() const;

 private:
  Store& store;
  const std::string folder;
};
