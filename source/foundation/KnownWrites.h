#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/JsonText.h"
#include "foundation/Works.h"

class DateTime;
class Fields;

// By name this device knows which of its writes to the player's record the cloud has, or may have: the last one that
// is known to be there, and those after it that weren't answered. Each write brings a name of its own and those that
// it may follow, and the cloud refuses it after any other (cloud/functions/Records.cpp). So what two devices did never
// mixes, however long a connection was silent, and a write whose answer was lost can be sent again.
class KnownWrites {
 public:
  // What a write tells of itself. Text that is none, as older games or nobody left it, has no name.
  struct Write {
    std::string name;
    std::vector<std::string> mayFollow;
    std::int64_t saved = 0;  // PrivateData::lastSavedDate
    Works works;             // that the record has; older games tell none

    static Write From(const JsonText& json);
    void Describe(Fields& f);
  };
  // The one that leaves now.
  Write Next(const DateTime& saved, const Works& works);
  // That one never left: a later one has taken its place.
  void Drop(const std::string& name) { std::erase(names, name); }

  // Whether the cloud's copy with this name has nothing that this record hasn't.
  bool Has(const std::string& name) const;
  // The cloud is known to have that one now: those before it are gone.
  void SetLast(const std::string& name);

  void Describe(Fields& f);

 private:
  std::vector<std::string> names;
};
