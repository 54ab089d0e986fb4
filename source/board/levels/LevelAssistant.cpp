/*
 * Sets the level that the next session plays. SelectDesign goes by place in the list and then
 * shows a page, while TestLevel goes by the level's own number and starts the session at once.
 */
#include "board/levels/LevelAssistant.h"

#include <algorithm>

#include "board/Project.h"
#include "engine/Classes.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "session/SessionAssistant.h"
#include "shell/CPanel.h"
#include "shell/UIAssistant.h"

template struct Registered<LevelAssistant>;

std::shared_ptr<LevelDesign> LevelAssistant::GetDesign(int number) const {
  // The subtraction is unsigned: 0 wraps round to the largest index, so the one comparison below
  // refuses it and negative numbers too.
  const auto index = static_cast<std::size_t>(number) - 1;
  return index < designs.size() ? designs[index] : nullptr;
}

void LevelAssistant::SelectDesign(int number) {
  if (!CPanel::AtRest()) return;
  *Project::randomSeed = Random::Range(9, 999);
  LevelDesign::selected = GetDesign(number);
  UIAssistant::main->ShowPage(LevelDesign::selected ? "Field" : "MoreLevels");
}

void LevelAssistant::TestLevel(int number) {
  const auto found =
      std::find_if(designs.begin(), designs.end(), [number](const auto& design) { return design->number == number; });
  LevelDesign::selected = found == designs.end() ? nullptr : *found;
  if (LevelDesign::selected) SessionAssistant::main->StartSelected();
  Preferences::Delete("TestLevel");
}
