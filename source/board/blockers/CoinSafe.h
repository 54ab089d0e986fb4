#pragma once

#include "board/blockers/BlockerReaction.h"
#include "board/blockers/DamagedBeside.h"
#include "board/blockers/OneHitBlocker.h"

class ClipPlayer;

// Opens and closes in turn, a move each. Only while it is open can it be emptied.
class CoinSafe final : public OneHitBlocker, public INeedToBeSetup, public DamagedBeside, public IGameMoveDependable {
 public:
  void Describe(Fields& f) override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  bool CanDestroy() const override { return isOpen; }
  void AfterMove() { OnGameMoveChanged(); }
  // The other way round, with its sound.
  Routine<> OnGameMovesChanged(int moves) override;

  Ref<ClipPlayer> anim;  // of its door

 private:
  bool IsDamagedBy(ISlotContent& matched) const override;
  void SetOpen(bool open);

  bool isOpen = false;
};

class CoinSafeReaction final : public BlockerReaction<CoinSafe> {};
