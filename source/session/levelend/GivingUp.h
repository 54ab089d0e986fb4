#pragma once

// What follows when the player gives a lost attempt up: it counts as a failure, and then another try is
// offered, or the home screen when none is left.
namespace GivingUp {

// The window that offered moves for a film was declined first.
void Confirm(bool declinedMoves);
// When there is no other try, and tells there why; else false.
bool GoHomeWithoutAnother();

}  // namespace GivingUp
