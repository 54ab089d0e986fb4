#pragma once

#include <string>

#include "engine/Callback.h"

// The ways into a contest's windows. Each asks the cloud first, and tells of a failure.
namespace ContestEntry {

// A run of votes on the designs of the contest that is shown.
void Vote();
void ShowResult();
// Home, in the contest's room; or the list of rooms for players who don't take part yet.
void GoToRoom();
// The player's room of contests belongs to the one that is shown. It begins anew with each. False if the
// last one's prizes can't be claimed now, as without a connection: they would be lost.
bool TakePart();

// --- The player's design. Its answer may get lost, so what the first one earns is noted before it's sent.
void NoteSending();
// Whether the cloud has a first design of which nothing was heard.
void FindSent(Callback<bool> onDone);
// The cloud has it. Pays what the first one earns, and gives that; nothing for later ones.
std::string CountDesign();

}  // namespace ContestEntry
