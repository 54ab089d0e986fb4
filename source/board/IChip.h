#pragma once

#include "board/ISlotContent.h"
#include "engine/Vector2.h"

// Base of what falls. Each chip moves on its own: as soon as the slot below is free it goes on, and
// it lands where it can't. It hangs below its slot, so its local position is the way still to go.
class IChip : public ISlotContent {
 public:
  void Describe(Fields& f) override;
  void Initialize() override;

  virtual void OnLand();

  // --- Falling
  // Its step of this frame. What lies where it falls to goes first, so that a column drops as one stack.
  void FallInTurn();
  float velocity = 0;    // units a second
  bool falling = false;  // on its way to its slot
  bool toLand = true;    // shows its landing when it next comes to rest
  // Hidden while a block like a floor lies over all of it.
  void CheckSlotRendererBlocker(Slot* over);
  // A blast is felt by the chips around it, which don't leave their places. A negative force pulls.
  static void Explode(Vector2 center, float radius, float force);
  void AddImpuls(Vector2 push);
  // Leaves its slot empty.
  void ParentRemove();

  // --- Cues
  // The hint of a move, until the next one is made.
  void Flashing();
  void StopFlashing();
  // Shown on bombs that touch another one.
  void ShowChipGlow();
  void HideChipGlow();
  void DisableChipGlowAnim() { glowDisabled = true; }
  Ref<SceneObject> chipGlow;

  // When a blocker lost a layer last, so that it loses one a match at most.
  int layerDecreasedDate = -1;
  int layerDecreasedDateHit = -1;

 private:
  Routine<> ChipPhysics();
  void Fall(float seconds);
  void MoveOn(float seconds);
  void Land();
  Routine<> CheckNearbyConditions();
  bool TouchesBomb() const;

  double lastTurn = -1;  // when it had its step
  bool landing = false;  // nothing is free below: the last bit of its way
  bool glowDisabled = false;
  double joltEnd = 0;
};
