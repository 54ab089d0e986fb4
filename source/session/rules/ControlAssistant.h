#pragma once

#include "engine/Event.h"
#include "foundation/kit/ComponentAssistant.h"

class Camera;
class LevelRule;
class Slot;

// Hands the player's finger to the running rule, with all its way, or the next tapped slot to a
// booster that waits for its target.
class ControlAssistant final : public ComponentAssistant<ControlAssistant> {
 public:
  // Who gets the player's touches: the rule, a booster, or nobody.
  enum class ControlMode { Regular, Click, Autopilot };

  void Describe(Fields& f) override;

  Routine<> ControlRoutine(Ref<LevelRule> rule);
  // The level runs and the game isn't paused.
  static bool IsControl();

  ControlMode currentMode = ControlMode::Regular;
  Event<Slot*> onClick;  // none when the tap met something else
  Ref<Camera> controlCamera;

  // What can be tapped at a point of the world, or none; during dialogues only what they allow.
  static SceneObject* ObjectAt(Vector2 point);

 private:
  void FollowFinger(LevelRule& rule) const;
  void ClickControl();
  Vector2 Point() const;
};
