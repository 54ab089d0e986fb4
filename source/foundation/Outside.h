#pragma once

#include <functional>
#include <string>

#include "engine/DateTime.h"
#include "engine/RunState.h"
#include "engine/Vector2.h"

// What the foundation needs of the modules that are built on it, which it can't include. A module
// puts its answer here when it starts; until then the first answers hold.
//   outside->now = [] { return ServerClock().GetCurrentTime(); };
struct Outside {
  Outside();

  // --- Time: the server's when it is known, else the device's
  std::function<DateTime()> now;
  std::function<bool()> isServerTimeKnown;

  // --- Language: the text of a key, or the fallback
  std::function<std::string(const std::string& key, const std::string& fallback)> translate;

  // --- A text that floats up at a point of the world when the player gained something
  std::function<void(const std::string& text, Vector2 worldPosition)> showGain;

  // --- Cloud: the signed-in player's id, empty unless the backend is ready
  std::function<std::string()> userId;

  // --- Saves: false while none is allowed, before the start has ended and during a dialogue. What is called before the
  // record is written may still add to it. And reports for the game's makers, by name.
  std::function<bool()> canSave;
  std::function<void()> beforeSave;
  std::function<void(const std::string& event)> report;

  // --- Rooms and furniture. Numbers are -1 when there is no such thing.
  std::function<int(const std::string& room)> roomIndex;
  std::function<bool(int room)> hasFurniture;  // whether the room's table is loaded
  std::function<int(int room, const std::string& category)> categoryIndex;
  std::function<int(int room, int category)> boughtVariants;
  std::function<int(int room)> ownedCategories;

  // --- Events, adverts and the board
  std::function<int()> seasonType;
  std::function<bool(int kind)> isAdReady;
  std::function<std::string()> boardMode;
};

extern RunState<Outside> outside;
