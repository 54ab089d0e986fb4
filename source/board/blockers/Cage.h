#pragma once

#include "board/IBlock.h"
#include "board/Reaction.h"
#include "board/blockers/DamagedBeside.h"

class SpriteHelper;

// Holds its chip in place until a match beside it breaks it.
class Cage final : public IBlock, public IDestroyable, public DamagedBeside {
 public:
  void Describe(Fields& f) override;
  void SetSorting() override;
  Routine<> Destroying() override;
  int DestroyReward() const override { return 1; }
  bool CanItContainChip() const override { return true; }

  // The chip sits between them.
  Ref<SpriteHelper> cageFront;
  Ref<SpriteHelper> cageBack;
};

// What was freed falls before the next move.
class CageReaction final : public Reaction {
 public:
  int GetPriority() const override { return 1; }
  ReactionType GetReactionType() const override { return ReactionType::Move; }
  Routine<ReactionResult> React() override { co_return ReactionResult::Gravity; }
};
