#pragma once

class SessionInfo;

// What the game's makers are told of an attempt at a level.
namespace AttemptReport {

// The player's level in the kind of levels that is played.
int Level();

// --- The moves were out, and the attempt goes on
void MovesBought();
void FilmWatched();

// --- It has ended. The record already counts a win, but still knows what was spent on the level.
void LevelWon();
void ChallengeWon();
void Lost(const SessionInfo& session);

}  // namespace AttemptReport
