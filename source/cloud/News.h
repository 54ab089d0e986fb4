#pragma once

#include <set>
#include <string>

// What a step has done that others have to hear of: the clouds, and by them the games that listen.
struct News {
  std::set<std::string> written;  // paths
  std::string stream = {};        // whose game wants something else to be told,
  std::string player = {};        // who plays it,
  std::string wishes = {};        // and what: its request (Cloud.h)

  bool IsEmpty() const { return written.empty() && stream.empty(); }
  // As one cloud sends it to another.
  std::string ToText() const;
  static News FromText(const std::string& text);
};
