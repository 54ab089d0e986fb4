#pragma once

#include <functional>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "cloud/Work.h"

// Who acts on what players write themselves: a request that lies in a neighbour's mailbox, a level that was
// won. One object for each, in the file of its topic in functions/:
//   const OnWrite request("users/*/social/g/*", [](const OnWrite::Call& call) { ... });
// It runs for each node of that form that a player's write has changed, however it was written: by itself,
// in a part, or with all that lies around it. Each "*" is one name. What it writes comes together with the
// player's write, and a Refusal refuses both. Writes of the cloud itself aren't told.
class OnWrite {
 public:
  struct Call : Work {
    const std::string& writer;              // the player
    const std::string& path;                // of the node
    const std::vector<std::string>& names;  // one for each "*"
    const nlohmann::json& before;           // null: there was none
    const nlohmann::json& value;            // null: it was removed
  };
  using Run = void (*)(const Call&);

  OnWrite(const char* nodes, Run run);

  // For what may be too large to be read: runs once for each such node in which a player has written something. Where
  // there are many at once, `runForMany` takes its place, if there is one: it has to be quick.
  using Within = std::function<void(const Work& work, const std::string& path)>;
  static void AnywhereIn(const char* nodes, Within run, Within runForMany = {});

  // For Work: the nodes that writing these values may change, as they are now, and who hears of them.
  using Nodes = std::vector<std::map<std::string, nlohmann::json>>;
  static Nodes Find(const Tree& tree, const Tree::Values& values);
  static void Tell(const Work& work, const std::string& writer, const Nodes& before, const Nodes& after);
  static void TellWithin(const Work& work, const Tree::Values& values);
};
