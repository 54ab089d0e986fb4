#pragma once

#include "foundation/kit/ComponentAssistant.h"

class Camera;

// The board's camera: fits the board into the field area.
class GameCamera final : public ComponentAssistant<GameCamera> {
 public:
  void OnCreate() override;

  void OnScreenResize();
  float GetTargetSize() const;
  void SetPosition(float y, float size);
  void ShowField(float speed);
  // A placement is pending.
  bool animate = false;

 private:
  Routine<> Place();
  // Moves what lies in the middle of the board into the middle of the area.
  Vector2 Offset(float size) const;

  Ref<Camera> camera;
};
