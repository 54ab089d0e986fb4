#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/Vector2.h"

// A hand that makes a move of a rare rule before the player's eyes: as long as the player has made none in the level,
// and after each tap that leads nowhere. It lies in the rule's template.
class GuideHand final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  void Show();
  void Hide();

  Ref<SceneObject> picture;  // the tip of its finger lies at its place

 private:
  void OnWait();
  Routine<> ShowSoon();
  Routine<> Lead(std::vector<Vector2> way);

  RunningRoutine leading;
};
