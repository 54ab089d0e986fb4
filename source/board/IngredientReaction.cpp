#include "board/IngredientReaction.h"

#include "board/IngredientChip.h"
#include "board/IngredientHolder.h"
#include "board/Slot.h"

static const ReactionKind<IngredientReaction> kind;

Routine<ReactionResult> IngredientReaction::React() {
  *IngredientChip::lastDestroyDate = 0;  // new ones may come
  bool hasTaken = false;
  for (const IngredientHolder* holder : ILiveContent::GetAll<IngredientHolder>()) {
    auto* ingredient = holder->slot->chip ? holder->slot->chip->As<IngredientChip>() : nullptr;
    if (!ingredient) continue;
    ingredient->Hit(HitReason::Reaction);
    hasTaken = true;
  }
  if (!hasTaken) co_return ReactionResult::Complete;
  co_await Seconds(1);
  co_return ReactionResult::GravityAndRepeate;
}
