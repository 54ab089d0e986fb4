/*
 * Chains class-wide values as they are constructed and resets them, newest first.
 */
#include "engine/RunState.h"

namespace {
RunStateBase* firstRunState = nullptr;
}

RunStateBase::RunStateBase() : next(firstRunState) { firstRunState = this; }

void RunStateBase::ResetAll() {
  for (RunStateBase* state = firstRunState; state; state = state->next) state->Reset();
}
