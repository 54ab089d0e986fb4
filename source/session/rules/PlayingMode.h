#pragma once

// What a running level is doing.
enum class PlayingMode {
  NA,              // no level runs
  Wait,            // for the player
  Matching,        // the player's action takes effect
  Gravity,         // chips fall and the board refills
  Reaction,        // the board's own moves
  TargetChecking,  // goals and moves left
  Shuffle,         // makes sure that there is a move
  ResourceChecking,
  Bonus,  // moves left turn into bombs
  YouWin,
  YouLose,
  Booster,  // an in-level booster runs
  ChangingState,
};
