/*
 * Looks up level designs by their number, which counts from 1.
 */
#include "board/LevelAssistant.h"

#include "engine/Classes.h"

static const Registered<LevelAssistant> registered;

std::shared_ptr<LevelDesign> LevelAssistant::GetDesign(int number) const {
  // Number 0 wraps round to the largest index and so gives null.
  const auto index = static_cast<std::size_t>(number) - 1;
  return index < designs.size() ? designs[index] : nullptr;
}
