/*
 * Process waits until Destroying has run to its end and only then removes the mix.
 */
#include "board/IChipMix.h"

#include "engine/Fields.h"

void IChipMix::Describe(Fields&) {}

void IChipMix::Initialize() {
  animator = object->Get<ContentAnimator>();
  sound = object->Get<ContentSound>();
}

Routine<> IChipMix::Process() {
  co_await Destroying();
  Kill();
}
