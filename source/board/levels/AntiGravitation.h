#pragma once

#include "board/levels/ILevelExtension.h"

// Lets the chips of each slot fall in the directions that the level says, or not at all.
class AntiGravitation final : public ILevelExtension {
 public:
  void Setup(LevelExtensionInfo& newInfo) override;
};
