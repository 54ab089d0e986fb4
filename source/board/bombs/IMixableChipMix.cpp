/*
 * Hands the whole blast to whichever chip can mix: Prepare picks the routine and Destroying runs
 * it.
 */
#include "board/bombs/IMixableChipMix.h"

#include <stdexcept>

#include "board/IChip.h"
#include "engine/Classes.h"

template struct Registered<IMixableChipMix>;

void IMixableChipMix::Prepare(IChip* firstChip, IChip* secondChip) {
  auto* first = firstChip->As<IMixable>();
  auto* second = secondChip->As<IMixable>();
  if (!first && !second)
    throw std::invalid_argument("IMixableChipMix: one of mixed chips must implement IMixable interface");
  // On equal priorities the second chip leads; the first needs a strictly higher one.
  const bool isFirst = first && (!second || first->GetMixingLogicPriority() > second->GetMixingLogicPriority());
  logic = isFirst ? first->Mixing(secondChip) : second->Mixing(firstChip);
}

// Moved out, so it can run only once for each Prepare.
Routine<> IMixableChipMix::Destroying() { co_await std::move(logic); }
