#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "cloud/Tree.h"

class Store;

// What the store keeps of each open stream. A request may reach another cloud than the one that holds the game's
// stream, and that one may end before the stream does. Streams are named after their cloud (Clouds.h).
class StreamBook {
 public:
  explicit StreamBook(Store& store) : store(store) {}

  void Open(const std::string& stream);
  bool IsOpen(const std::string& stream) const;
  // A write that was held up on its way must not undo a newer one: throws a Refusal then, or when the stream has ended.
  void TakeTurn(const std::string& stream, int turn);

  // What a game leaves to be written at its end, in whose name.
  struct Will {
    std::string player;
    Tree::Values values;
  };
  // Added to what it had left before. Throws a Refusal for too much.
  void Leave(const std::string& stream, const Will& will);
  // Gives it once.
  std::optional<Will> Close(const std::string& stream);

  std::vector<std::string> OfCloud(const std::string& cloud, std::size_t atMost) const;

 private:
  std::optional<Will> Find(const std::string& stream) const;

  Store& store;
};
