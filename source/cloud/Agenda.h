#pragma once

#include <cstdint>
#include <string>
#include <vector>

class Store;

// When the cloud has to do what, kept in its store. DueWork.h is the way in for features.
class Agenda {
 public:
  struct Entry {
    std::string name;
    std::int64_t time = never;
    std::string details = {};
    bool operator==(const Entry&) const = default;
  };
  static constexpr std::int64_t never = INT64_MAX;

  explicit Agenda(Store& store) : store(store) {}

  // Takes the place of an entry with the same name.
  void Set(const Entry& entry);
  void Remove(const std::string& name);
  std::int64_t TimeOf(const std::string& name) const;  // `never` when it isn't planned
  // The earliest; at `never` when there is none. Asking again costs nothing as long as nothing changes.
  const Entry& First();
  std::vector<Entry> After(std::int64_t time) const;
  // Another cloud may have changed it.
  void LookAnew() { isFirstKnown = false; }

 private:
  Store& store;
  Entry first;
  bool isFirstKnown = false;
};
