#pragma once

#include <cstdint>
#include <string>

#include "cloud/Tree.h"

class Agenda;
class Store;
struct News;

// One thing that the cloud does, for a player or by itself, and the moment at which it does it. All that it
// writes comes together or not at all. Whoever writes beyond a player's own rights gets one: functions
// (Function.h), what is due by time (DueWork.h), each day's work (EachDay.h), and who hears of what players
// write (OnWrite.h).
struct Work {
  Tree& tree;
  Agenda& agenda;
  News& news;
  Store& store;            // for what lies beside the tree
  const std::int64_t now;  // milliseconds since 1970

  // Writes and tells all who listen there.
  void Write(const Tree::Values& values) const;
  // The same in a player's name: refused where that player may not write, and features hear of it.
  void WriteFor(const std::string& player, const Tree::Values& values) const;
};
