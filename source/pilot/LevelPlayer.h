#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "pilot/CasualPlayer.h"

struct LevelDesign;

// Plays whole levels by the real rules, without a screen and as fast as the machine can.
class LevelPlayer {
 public:
  enum class End { Won, Lost, Stuck };
  struct Game {
    End end = End::Stuck;
    int movesLeft = 0;
    int score = 0;
    int frames = 0;
    std::vector<std::string> moves;
    // Seconds from a move until the next one counts; after a mix of bombs, from the first chip that falls.
    std::vector<float> waits, waitsAfterMixes;
  };

  // Starts a run of its own; the player's data lie in that folder.
  explicit LevelPlayer(std::string dataFolder, CasualPlayer::Manner manner = CasualPlayer::Manner::Thoughtful);
  ~LevelPlayer();
  LevelPlayer(const LevelPlayer&) = delete;
  LevelPlayer& operator=(const LevelPlayer&) = delete;

  // The same seed gives the same game.
  Game Play(const LevelDesign& design, std::uint64_t seed);

 private:
  // Until the player may act or the level is over; false when nothing comes of it.
  bool RunUntilTurn(Game& game);
  void Clear();

  CasualPlayer player;
};
