/*
 * Closes the clock on the second AfterMove since it opened, then starts counting afresh.
 */
#include "board/blockers/CuckooClock.h"

#include "engine/Classes.h"
#include "shell/AudioAssistant.h"

template struct Registered<CuckooClock>;
static const ReactionKind<CuckooClockReaction> cuckooClockKind;

// Asking also counts: the opening move makes it 1, and the next one makes it 2 and closes.
bool CuckooClock::IsTimeToClose() { return ++reactCount == 2; }

void CuckooClock::Close() {
  reactCount = 0;
  AudioAssistant::Shot("chest_close");
  // The base clears its flag here, which stops the counting until the next hit.
  ClosingBlocker::Close();
  if (animator) animator->Play("LayerDown");
}
