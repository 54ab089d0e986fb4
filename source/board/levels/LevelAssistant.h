#pragma once

#include <memory>
#include <vector>

#include "board/levels/LevelDesign.h"
#include "foundation/kit/ComponentAssistant.h"

// The levels that a list on the board's screen offers, and on which saved sessions build. The game has no such list and
// leaves it empty: ProfileAssistant chooses the level.
class LevelAssistant final : public ComponentAssistant<LevelAssistant> {
 public:
  std::vector<std::shared_ptr<LevelDesign>> designs;

  // Numbers count from 1; none for others.
  std::shared_ptr<LevelDesign> GetDesign(int number) const;
  void SelectDesign(int number);
  void TestLevel(int number);
};
