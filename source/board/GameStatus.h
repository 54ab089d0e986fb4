#pragma once

#include <array>
#include <deque>

#include "board/ItemColor.h"
#include "board/Status.h"
#include "engine/Event.h"

namespace Utilities {
// The colour whose chips a status counts; Universal for those that count something else.
ItemColor GetItemColorFromStatus(Status status);
}  // namespace Utilities

// Statistics of the last levels of this run. Each addition is told at once to the daily tasks and to
// the level's own display.
class GameStatus {
 public:
  // A count for each status.
  class Counts {
   public:
    int& operator[](Status status) { return counts[static_cast<std::size_t>(status)]; }
    int operator[](Status status) const { return counts[static_cast<std::size_t>(status)]; }
    bool operator==(const Counts&) const = default;

   private:
    std::array<int, static_cast<std::size_t>(Status::spin_fortune_wheel) + 1> counts{};  // up to the last
  };
  static constexpr int MAX_SESSION_SAVED = 10;

  static GameStatus& Instance();

  // With the amount that was added.
  Event<Status, int> OnGameStatusAdd;

  void NewGameSession();
  void Add(Status status, int value);
  // A chip of this colour went.
  void AddTile(ItemColor color);
  // Tells nobody.
  void Set(Status status, int value) { current[status] = value; }

  Counts& CurrentSessionStatus() { return current; }
  // The levels of this run, the oldest first; the last one is the present one.
  int SessionCount() const { return static_cast<int>(older.size()) + hasSession; }
  const Counts& GetSessionStatus(int index) const;

 private:
  std::deque<Counts> older;
  Counts current;
  bool hasSession = false;
};
