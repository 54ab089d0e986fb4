/*
 * Ties the holder to IngredientsGoal: for another goal, or null, the cast gives false.
 */
#include "board/IngredientHolder.h"

#include "board/goals/IngredientsGoal.h"
#include "engine/Classes.h"

template struct Registered<IngredientHolder>;

bool IngredientHolder::IsCompatibleWithGoal(const ILevelGoal* goal) const {
  return dynamic_cast<const IngredientsGoal*>(goal) != nullptr;
}
