#pragma once

#include "board/effects/IEffect.h"
#include "engine/Event.h"

// Base of what flies to something and does its work there. The board holds still until that is done.
class StrikeEffect : public IEffect, public ISounded, public IAnimated {
 public:
  void Describe(Fields& f) override;
  bool IsComplete() override { return isComplete; }
  std::vector<std::string> GetSoundNames() const override { return {"OnAwake", "OnDeath"}; }
  std::vector<std::string> GetAnimationNames() const override { return {"OnAwake", "OnDeath"}; }

  // --- Set before it starts
  void SetTarget(SceneObject* newTarget) { target = newTarget; }
  void SetTarget(Vector2 position) { targetPosition = position; }
  Ref<SceneObject> target;
  Vector2 targetPosition;
  Event<> onReach;
  // Runs on arrival and is waited for.
  Routine<> onReachRoutine;
  bool gravityLocker = true;

 protected:
  void Launch() override;
  // What it still shows after its arrival.
  virtual Routine<> Death() { co_return; }
  // Where it is in this frame.
  virtual Vector2 GetNewPosition(Vector2 to) = 0;
  // False when it would never arrive; it then ends at once.
  virtual bool CanArrive() const { return true; }

  Vector2 startPosition;

 private:
  Routine<> Logic();
  void LeavePart(std::string_view name);
  void PlayCue(std::string_view name);
  bool isComplete = false;
};
