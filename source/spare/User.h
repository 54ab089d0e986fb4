#pragma once

#include <map>
#include <string>

class XmlElement;

// How a player did in the levels.
struct User {
  struct LevelStatistic {
    int bestScore = 0;
    int totalCount = 0;  // times played
    int successedCount = 0;
    int failedCount = 0;
    int escapedCount = 0;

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
