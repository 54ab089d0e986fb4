#pragma once

#include <deque>

#include "engine/Drawable.h"

struct Sprite;

// A ribbon that its object draws behind it and that fades with time.
class Trail final : public Drawable {
 public:
  void Describe(Fields& f) override;
  void OnLateFrame() override;
  void Draw(Painter& painter) override;
  Box Bounds() const override;

  void Clear() { points.clear(); }

  float seconds = 0.3f;
  float startWidth = 0.3f;  // at the object
  float endWidth = 0;
  const Sprite* sprite = nullptr;

 private:
  struct Point {
    Vector2 position;  // in the world
    double time;
  };
  std::deque<Point> points;
};
