#include "board/blockers/CuckooClock.h"

#include "engine/Classes.h"
#include "shell/AudioAssistant.h"

static const Registered<CuckooClock> registered;
static const ReactionKind<CuckooClockReaction> kind;

bool CuckooClock::IsTimeToClose() { return ++reactCount == 2; }

void CuckooClock::Close() {
  reactCount = 0;
  AudioAssistant::Shot("chest_close");
  ClosingBlocker::Close();
  if (animator) animator->Play("LayerDown");
}
