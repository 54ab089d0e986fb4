#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class Tree;
struct Work;

// One calendar month (UTC) of the list on which everybody stands, simulated players and real ones. A level won
// brings ten points, and twenty while a race runs that one has joined.
class Month {
 public:
  static constexpr int pointsALevel = 10;

  // The one that has that time in it, in milliseconds since 1970.
  static Month At(std::int64_t time);
  // By its id, as in "december_2026"; none when it's no month.
  static std::optional<Month> Find(const std::string& id);

  std::string Id() const;
  std::int64_t Start() const;  // its first moment
  std::int64_t End() const;    // its last one
  Month Before() const { return Month(index - 1); }
  Month After() const { return Month(index + 1); }

  struct Place {
    std::string id;  // of the player
    int points = 0;
    int place = 0;  // from 1
    // The place at the last midnight; -1 for players who had no points then. On the first day that of now.
    int before = -1;
  };
  // The first of everybody with points at that time, best first, and behind them the player, wherever that is.
  std::vector<Place> Standings(const Tree& tree, std::int64_t now, std::size_t count, const std::string& player) const;

  // A real player has won so many levels.
  static void Count(const Work& work, const std::string& player, int won);
  // Places follow from groups of players by their points. Counts these where a cloud of an older version hasn't.
  void CountGroups(const Work& work) const;

 private:
  explicit Month(int index) : index(index) {}

  int index;  // months since the year 0
};
