#pragma once

#include <cstdint>
#include <span>

#include "engine/Box.h"
#include "engine/Color.h"
#include "engine/Matrix.h"

struct Glyph;
struct Sprite;

// What a Drawable draws with. Everything is given in the object's own units; the painter knows its
// place, the tint and grey of what lies above it, and gathers all into few draw calls.
class Painter {
 public:
  struct Vertex {
    Vector2 position;
    Vector2 texture;  // on the sprite, from 0 0 at its lower left to 1 1
    Color color;
  };

  virtual ~Painter() = default;

  // The sprite over the whole box; a sliced one keeps its borders.
  virtual void Draw(const Sprite& sprite, const Box& box, Color color) = 0;
  // A character, made thicker all round by `grow` (a share of the font's size).
  virtual void Draw(const Glyph& glyph, const Box& box, Color color, float grow) = 0;
  // A box filled with one colour.
  virtual void Fill(const Box& box, Color color) = 0;
  // Any triangles, three indices each; no sprite is white.
  virtual void Triangles(const Sprite* sprite, std::span<const Vertex> vertices,
                         std::span<const std::uint16_t> indices) = 0;

  // For the part of a drawable that lies turned or moved inside it.
  virtual void Push(const Matrix& matrix) = 0;
  virtual void Pop() = 0;

  // Until the matching Uncut only what lies inside these corners shows. The shape has no dents.
  virtual void Cut(std::span<const Vector2> corners) = 0;
  virtual void Uncut() = 0;
};
