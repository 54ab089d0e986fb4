#pragma once

#include "foundation/kit/ComponentAssistant.h"

// Marks on the level's screen where the board has to appear. It is never drawn.
class FieldArea final : public ComponentAssistant<FieldArea> {
 public:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  void UpdateParameters();
  Vector2 position;
  Vector2 size;
  Vector2 screen_size;

 private:
  void Refresh();
};
