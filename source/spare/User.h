#pragma once

#include <map>
#include <string>

#include "foundation/kit/KitProfile.h"

class XmlElement;

// How a player did in the levels.
struct User {
  struct LevelStatistic : KitProfile::LevelStatistic {
    bool complete() const { return bestScore > 0; }
    void Serialize(XmlElement xml) const;
    // Throws when a number is missing.
    static LevelStatistic Deserialize(XmlElement xml);
  };

  // The level after the last one with a score.
  int level() const;
  // The best score of a level.
  int GetScore(int levelNumber) const;

  std::map<int, LevelStatistic> sessions;  // by number of the level
  std::string socialID;
  std::string name;
};
