/*
 * Lets an ingredient be hit only in a slot with an IngredientHolder; elsewhere Hit gives 0 and
 * changes nothing. Destroying notes the date of the match, and GenerationCondition reads it to
 * hold back the next ingredient.
 */
#include "board/IngredientChip.h"

#include "board/IngredientHolder.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/goals/IngredientsGoal.h"
#include "engine/Classes.h"
#include "engine/Random.h"

template struct Registered<IngredientChip>;

int IngredientChip::Hit(HitReason reason) {
  return slot && slot->GetModifier<IngredientHolder>() ? IChip::Hit(reason) : 0;
}

Routine<> IngredientChip::Destroying() {
  *lastDestroyDate = SessionInfo::current->MatchDate();
  if (sound) sound->Play("Destroying");
  if (animator) co_await animator->PlayAndWait("Destroying");
}

// One match after the last one went, as long as the goal wants more.
bool IngredientChip::GenerationCondition() const {
  // If the last one went in match 7, none comes before match 8. The goal's activeCount limits how
  // many lie on the board at once, and the random draw can still put a new one off.
  const SessionInfo& session = *SessionInfo::current.Share();
  return session.IsLevelGoal<IngredientsGoal>() && !session.IsCompleteTarget<IngredientsGoal>() &&
         Count<IngredientChip>() < *IngredientsGoal::activeCount && *lastDestroyDate < session.MatchDate() &&
         Random::Value() > 0.4f;
}

bool IngredientChip::IsCompatibleWithGoal(const ILevelGoal* goal) const {
  return dynamic_cast<const IngredientsGoal*>(goal) != nullptr;
}
