#pragma once

#include <cstdint>
#include <vector>

#include "engine/Drawable.h"

struct Sprite;

// Triangles in world units. The first picture repeats with each cell; where a vertex has a place on
// the second one, that is drawn instead.
struct Mesh {
  std::vector<Vector2> vertices;
  std::vector<Vector2> uv1;
  std::vector<Vector2> uv2;  // x below 0, or none at all: the first picture
  std::vector<std::uint16_t> triangles;

  void Clear() { *this = {}; }
};

// Draws a mesh that the game made: the board's floor, its outline, the line of a chain.
class MeshRenderer final : public Drawable {
 public:
  void Describe(Fields& f) override;
  void Draw(Painter& painter) override;
  Box Bounds() const override;

  Mesh mesh;
  const Sprite* picture = nullptr;
  const Sprite* frame = nullptr;
  float repeat = 1;  // cells after which the first picture begins anew
};
