#include "engine/RunState.h"

namespace {
RunStateBase* first = nullptr;
}

RunStateBase::RunStateBase() : next(first) { first = this; }

void RunStateBase::ResetAll() {
  for (RunStateBase* state = first; state; state = state->next) state->Reset();
}
