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
    // Outside a deep level's window none is taken: waiting for it would never end.
    if (ingredient && ingredient->Hit(HitReason::Reaction) > 0) hasTaken = true;
  }
  if (!hasTaken) co_return ReactionResult::Complete;
  co_await Seconds(1);
  co_return ReactionResult::GravityAndRepeate;
}
