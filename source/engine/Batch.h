#pragma once

#include <cstdint>
#include <vector>

#include "engine/DrawOrder.h"
#include "engine/Painter.h"
#include "engine/SpritePages.h"
#include "engine/Standstill.h"

// Gathers what drawables paint into a few long lists of triangles, one for each call to the graphics
// card. What shares a texture joins one list, unless it would slip under something it has to cover.
class Batch : public Painter {
 public:
  struct Vertex {
    Vector2 position;  // canvas units from the middle of the screen
    Vector2 texture;
    std::uint8_t color[4];  // multiplied by alpha
    // Characters: the distance that counts as their edge, and how sharp it is. Grey pictures: how grey.
    Vector2 look;
  };
  // What all triangles of one call share.
  struct Kind {
    const Texture* texture = nullptr;  // none: plain colour
    const DrawOrder::Mask* shape = nullptr;
    bool grey = false;
    friend bool operator==(const Kind&, const Kind&) = default;
  };
  struct Call {
    Kind kind;
    SpritePages::Spot shapeSpot;
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<Box> covered;
    const Drawable* last;
  };
  // The first calls, which paint what stands still, and a number for what they show.
  struct Ground {
    std::size_t calls = 0;
    std::uint64_t look = 0;
  };

  // Begins a frame; `pixel` is the size of one in canvas units.
  void Begin(Vector2 screenSize, float pixel);
  void Draw(const DrawOrder::Item& item);
  // Ends the frame: all that the calls need is on the card then.
  void Finish() {
    if (pages.Load()) ++pageChanges;
    standstill.EndFrame();
  }
  // Sprites are on their way that a later frame may show.
  bool IsLoading() const { return pages.IsLoading(); }
  // A number for all that the frame shows: equal ones look the same. Never 0.
  std::uint64_t Look() const;
  const std::vector<Call>& Calls() const { return calls; }
  const Ground& StillGround() const { return ground; }

  void Draw(const Sprite& sprite, const Box& box, Color color) override;
  void Draw(const Glyph& glyph, const Box& box, Color color, float grow) override;
  void Fill(const Box& box, Color color) override;
  void Triangles(const Sprite* sprite, std::span<const Painter::Vertex> vertices,
                 std::span<const std::uint16_t> indices) override;
  void Push(const Matrix& matrix) override;
  void Pop() override;
  void Cut(std::span<const Vector2> corners) override;
  void Uncut() override;

 private:
  // A straight cut: points with normal * point > limit don't show.
  struct Edge {
    Vector2 normal;
    float limit;
    float Beyond(Vector2 p) const { return normal.x * p.x + normal.y * p.y - limit; }
  };

  // Looks for the sprite. False when nobody sees it, or misses it: it is fetched all the same.
  bool TakeSpot(const Sprite& sprite, Color color, float scale = 1);
  Color Tint(const Texture* texture, Color color) const;
  void CutBy(const DrawOrder::Mask* mask);
  void AddQuad(const Texture* texture, const Box& box, const Box& area, Color color, Vector2 look);
  // A shape without dents.
  void AddShape(const Texture* texture, std::span<const Vertex> corners);
  bool CutOff(const Edge& edge);
  bool HidesAllBehind(const Texture* texture, const Box& covered) const;
  Call& CallFor(const Texture* texture, const Box& covered);
  void AddShapeToLook(const Texture* texture);
  void ForgetAll();

  SpritePages pages;
  int pageChanges = 0;
  std::vector<Call> calls;
  std::uint64_t look = 0;  // of them
  Standstill standstill;
  Ground ground;
  std::vector<Matrix> matrices;
  SpritePages::Spot spot;  // of the sprite that is drawn now
  std::vector<Edge> edges;
  std::vector<std::size_t> cuts;        // number of edges before each
  std::vector<Vertex> shape, cutShape;  // the one at work, kept for its memory
  const DrawOrder::Item* item = nullptr;
  const DrawOrder::Mask* shapeMask = nullptr;
  SpritePages::Spot shapeSpot;  // of its sprite
  Box screen;
  float pixel = 1;
};
