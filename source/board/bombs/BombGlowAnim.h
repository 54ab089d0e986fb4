#pragma once

#include <vector>

#include "engine/Component.h"

class SpriteRenderer;

// The glow behind a bomb; it stays in the drawing order just below the bomb's sprite.
class BombGlowAnim final : public Component {
 public:
  void OnEnable() override;
  void UpdateSorting(int order);

 private:
  std::vector<Ref<SpriteRenderer>> spriteAr;
};
