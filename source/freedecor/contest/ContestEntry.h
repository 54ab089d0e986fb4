#pragma once

// The ways into a contest's windows. Each asks the cloud first, and tells of a failure.
namespace ContestEntry {

// A run of votes on the designs of the contest that is shown.
void Vote();
void ShowResult();
// Home, in the contest's room; or the list of rooms for players who don't take part yet.
void GoToRoom();
// The player's room of contests belongs to the one that is shown. It begins anew with each.
void TakePart();

}  // namespace ContestEntry
