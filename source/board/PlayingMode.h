#pragma once

// What a running level is doing. From one move to the next it goes
//   Wait > Matching > Gravity > Matching > Reaction > Shuffle > TargetChecking > Wait
// Matching and Gravity take turns until nothing moves any more, and again after each reaction that moved something.
// When the level is over, TargetChecking leads on to Bonus and YouWin, or to YouLose.
enum class PlayingMode {
  NA,                // no level runs
  Wait,              // for the player
  Matching,          // the player's action takes effect
  Gravity,           // chips fall and the board refills
  Reaction,          // the board's own moves
  TargetChecking,    // goals and moves left
  Shuffle,           // makes sure that there is a move
  ResourceChecking,  // no level comes here, nor to ChangingState
  Bonus,             // moves left turn into bombs
  YouWin,
  YouLose,
  Booster,  // an in-level booster runs
  ChangingState,
};
