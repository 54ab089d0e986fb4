#pragma once

#include "board/Direction.h"
#include "engine/Component.h"

class BombGlowAnim;
class ISlotContent;
class SpriteRenderer;
struct Sprite;

// Holds the picture of a board object: keeps its bomb glow just behind it, and picks pictures that
// come in each colour and direction, as "red_rocket_top".
class SpriteHelper final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;

  void SetSorting(int order);
  // The coloured form of a picture, or the plain one of a simple chip without it.
  void SetTexture(ISlotContent& content, const Sprite* texture, Direction direction);

  Ref<SpriteRenderer> renderer;
  Ref<BombGlowAnim> bombGlow;
};
