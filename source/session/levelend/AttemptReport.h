#pragma once

// What the game's makers are told of a lost attempt that goes on.
namespace AttemptReport {

// The player's level in the kind of levels that is played.
int Level();
void MovesBought();
void FilmWatched();

}  // namespace AttemptReport
