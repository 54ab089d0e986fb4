#include "board/IngredientHolder.h"

#include "board/goals/IngredientsGoal.h"
#include "engine/Classes.h"

static const Registered<IngredientHolder> registered;

bool IngredientHolder::IsCompatibleWithGoal(const ILevelGoal* goal) const {
  return dynamic_cast<const IngredientsGoal*>(goal) != nullptr;
}
