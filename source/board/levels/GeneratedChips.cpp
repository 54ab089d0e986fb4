/*
 * Gathers, at first use, the chip templates that come by chance or under a condition, and picks
 * one for a generator's cell. Each pick walks the kinds in table order and falls back to the main
 * chip when none passes.
 */
#include "board/levels/GeneratedChips.h"

#include "board/IChip.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/RunState.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Content.h"

GeneratedChips& GeneratedChips::Get() {
  static RunState<GeneratedChips> table;
  if (!table->initialized) table->Initialize();
  return *table;
}

void GeneratedChips::Initialize() {
  mainChip = Content::GetTemplate<IChip>([](IChip* chip) { return chip->As<IDefaultSlotContent>() != nullptr; });
  if (!mainChip) Log::Error("[SlotGenerator] A main chip is not found! Use IDefault interface to declare a main chip.");

  // Kinds with a condition have their turn before the others.
  for (const bool withCondition : {true, false})
    for (IChip* chip : Content::GetTemplateList<IChip>()) {
      const bool hasCondition = chip->As<IGeneratedWithCondition>(),
                 hasProbability = chip->As<IGeneratedWithProbability>();
      // The two passes are opposites, so a template with both interfaces is added once, in the
      // first.
      if (hasCondition == withCondition && (hasCondition || hasProbability))
        kinds.push_back({chip, hasProbability, hasCondition, {}, {}});
    }
  initialized = true;
}

// Kinds that a level doesn't have draw nothing, so that new ones don't change the games of old levels.
bool GeneratedChips::Kind::CanItBeGenerated(int2 position) const {
  const float chance = hasProbability ? Utils::Get(probability, position) : 1;
  // A chance of 0.3 passes when the draw is below 0.3. The draw comes before the condition, so a
  // condition that fails has still used up a random number.
  if (chance <= 0 || (hasProbability && chance <= Random::Value())) return false;
  return !hasCondition ||
         (Utils::Get(condition, position) && chip->As<IGeneratedWithCondition>()->GenerationCondition());
}

IChip* GeneratedChips::Choose(int2 position) const {
  // Earlier kinds take chances from later ones: with even draws, two kinds at 0.5 each come in 50%
  // and 25% of the picks.
  for (const Kind& kind : kinds)
    if (kind.CanItBeGenerated(position)) return kind.chip;
  return mainChip;
}
