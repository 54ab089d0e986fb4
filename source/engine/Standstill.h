#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <vector>

// Tells how much of the picture stands still, counted in drawables from the back.
class Standstill {
 public:
  // After each drawable, with a number for all that is seen so far.
  void Note(std::uint64_t look) { looks.push_back(look); }
  // The next drawable may move.
  bool EndsHere() const { return looks.size() == count; }
  void EndFrame();

 private:
  static constexpr std::size_t all = std::numeric_limits<std::size_t>::max();

  std::vector<std::uint64_t> looks, before;
  std::size_t count = 0;
  std::size_t least = all;  // that stood still in a frame since `count` was set
  int frames = 0;           // since then in which something moved
};
