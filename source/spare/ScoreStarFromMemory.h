#pragma once

#include "engine/Component.h"

class Image;
class SpriteRenderer;
struct Sprite;

// The stars of the player's best game of a level, as one picture.
class ScoreStarFromMemory final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override { Resresh(); }

  void Resresh();
  int HowManyStars() const { return HowManyStars(level); }
  static int HowManyStars(int level);

  int level = 0;
  const ::Sprite* oneStar = nullptr;
  const ::Sprite* twoStar = nullptr;
  const ::Sprite* threeStar = nullptr;
  Ref<Image> image;
  Ref<SpriteRenderer> srenderer;
};
