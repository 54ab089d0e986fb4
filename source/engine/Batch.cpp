/*
 * Turns what each item's drawable paints into triangle lists, cutting and tinting on the way. A
 * frame runs from Begin through one Draw per item to Finish. Draw sets the matrix, masks and item
 * that the painter methods read while the drawable calls them back. Sprites, characters, fills and
 * loose triangles end in AddShape, which trims the shape, drops it if it is off the screen, mixes
 * it into the frame's number and puts it into the list that CallFor picks. Push and Cut work as
 * stacks: Pop and Uncut take back the latest.
 */
#include "engine/Batch.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <string_view>

#include "engine/Drawable.h"
#include "engine/Font.h"
#include "engine/Sprite.h"
#include "engine/Texture.h"

namespace {

// Clamped first, as a value beyond 255 would wrap round in the cast.
std::uint8_t Byte(float value) { return static_cast<std::uint8_t>(std::lround(std::clamp(value, 0.f, 1.f) * 255)); }

Batch::Vertex Corner(Vector2 position, Vector2 texture, Color color, Vector2 look) {
  return {position,
          texture,
          {Byte(color.r * color.a), Byte(color.g * color.a), Byte(color.b * color.a), Byte(color.a)},
          look};
}

// Interpolates colours already multiplied by alpha. The look is taken from a, since the corners of
// one shape share it.
Batch::Vertex Between(const Batch::Vertex& a, const Batch::Vertex& b, float part) {
  Batch::Vertex vertex = a;
  vertex.position = Lerp(a.position, b.position, part);
  vertex.texture = Lerp(a.texture, b.texture, part);
  for (int i = 0; i < 4; ++i)
    vertex.color[i] = static_cast<std::uint8_t>(std::lround(Lerp<float>(a.color[i], b.color[i], part)));
  return vertex;
}

// From a dark lilac to white: nothing in the game is black or purely grey.
Color Greyed(Color color, float grey) {
  const float light = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
  return Lerp(color, Lerp(Color{0.2f, 0.13f, 0.28f}, Color{}, light).WithAlpha(color.a), grey);
}

bool IsPicture(const Texture* texture) { return texture && texture->GetKind() == Texture::Kind::Colors; }

// Plain colour counts as 1 by 1, so that dividing by the size changes nothing.
Vector2 FullSize(const Texture* texture) { return texture ? texture->AsSprite().size : Vector2{1, 1}; }

std::array<Vector2, 4> Corners(const Box& box) {
  return {box.min, {box.max.x, box.min.y}, box.max, {box.min.x, box.max.y}};
}

// Stretched along one side only, a sprite first takes the size of the other, its fixed ends with it.
// Where there is no room for both ends they shrink.
float EndScale(const Sprite& sprite, Vector2 size) {
  // A sprite of 100 by 20 with ends of 10 left and right, drawn at 200 by 40, gets scale 2. At 30
  // by 40 its ends would need 40, so the scale drops to 1.5.
  const Vector2 ends = sprite.borderMin + sprite.borderMax;
  float scale = 1;
  if (ends.y == 0)
    scale = size.y / sprite.size.y;
  else if (ends.x == 0)
    scale = size.x / sprite.size.x;
  if (ends.x > 0) scale = std::min(scale, size.x / ends.x);
  if (ends.y > 0) scale = std::min(scale, size.y / ends.y);
  return scale;
}

}  // namespace

void Batch::Begin(Vector2 screenSize, float newPixel) {
  screen = Box::Around({}, screenSize);
  pixel = newPixel;
  ForgetAll();
  pages.Begin(pixel);
}

// Newly loaded pages change what is seen though the triangles stay the same, so their count is
// added.
std::uint64_t Batch::Look() const { return std::max<std::uint64_t>(look + pageChanges, 1); }

void Batch::AddShapeToLook(const Texture* texture) {
  const auto add = [this](const void* data, std::size_t size) {
    // Multiplying before adding makes the order of the shapes count.
    look = look * 0x9E3779B97F4A7C15 + std::hash<std::string_view>()({static_cast<const char*>(data), size});
  };
  const auto addTexture = [&add](const Texture* one) {
    const int version = one ? one->Version() : 0;
    add(&version, sizeof version);
  };
  addTexture(texture);
  add(shape.data(), shape.size() * sizeof(Vertex));
  if (!shapeMask) return;
  addTexture(shapeSpot.texture);
  add(&shapeSpot.area, sizeof(Box));
  add(&shapeMask->toScreen, sizeof(Matrix));
  add(&shapeMask->box, sizeof(Box));
  add(&shapeMask->hidesInside, sizeof(bool));
}

// The ground has to go with the calls: CallFor subtracts its count from the end of the list, which
// an emptied list could not bear.
void Batch::ForgetAll() {
  calls.clear();
  look = 0;
  ground = {};
}

void Batch::Draw(const DrawOrder::Item& next) {
  // Taken before the item paints, so the ground holds just the calls and the number of the items
  // before it.
  if (standstill.EndsHere()) ground = {calls.size(), look};
  item = &next;
  // Has to come before the masks are applied and the drawable is called, as both work on top of
  // this matrix.
  matrices.assign(1, next.toScreen);
  edges.clear();
  cuts.clear();
  shapeMask = nullptr;
  CutBy(next.mask);
  next.drawable->Draw(*this);
  standstill.Note(look);
}

// Boxes cut the triangles themselves, so that they cost no call. Of several shapes the innermost one acts.
void Batch::CutBy(const DrawOrder::Mask* mask) {
  for (; mask; mask = mask->outer) {
    // The walk goes outwards, so the first shape met is the innermost.
    if (mask->shape && !shapeMask) shapeMask = mask;
    // Edges keep what is inside them, so a mask that hides its inside cannot be cut this way and
    // acts through its shape alone.
    if (mask->hidesInside) continue;
    // Pushed as it is, without the item's matrix, because it leads straight to the screen.
    matrices.push_back(mask->toScreen);
    Cut(Corners(mask->box));
    matrices.pop_back();
  }
}

// --- What drawables call

void Batch::Draw(const Sprite& sprite, const Box& box, Color color) {
  const Vector2 size = box.Size(), length{std::abs(size.x), std::abs(size.y)};
  const float scale = sprite.IsSliced() ? EndScale(sprite, length) : length.y / sprite.size.y;
  // How many screen pixels one unit of the area's height fills. A sprite 50 high with an area 100
  // high, drawn at scale 2 under a plain matrix with pixel 1, gives 1.
  const float shownPixel = scale * sprite.size.y / sprite.area.Size().y * matrices.back().Turn({0, 1}).Length() / pixel;
  if (!TakeSpot(sprite, color, shownPixel)) return;
  const auto [texture, area, coming] = spot;
  const Vector2 look{item->grey, 0};
  if (!sprite.IsSliced()) return AddQuad(texture, box, area, color, look);

  // A mirrored box has its min beyond its max; the ends then have to grow the other way.
  const Vector2 way{size.x < 0 ? -1.f : 1.f, size.y < 0 ? -1.f : 1.f};
  const Vector2 pixels = area.Size() / sprite.size;
  // The texture's rows run downwards, the box upwards.
  const std::array<Vector2, 4> at = {box.min, box.min + sprite.borderMin * scale * way,
                                     box.max - sprite.borderMax * scale * way, box.max};
  const Vector2 low{area.min.x, area.max.y}, high{area.max.x, area.min.y};
  const Vector2 inwards{1, -1};
  const std::array<Vector2, 4> from = {low, low + sprite.borderMin * pixels * inwards,
                                       high - sprite.borderMax * pixels * inwards, high};
  // Nine parts between four lines each way: corners keep their scale, the rest stretches.
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column) {
      const Box part{{at[column].x, at[row].y}, {at[column + 1].x, at[row + 1].y}};
      const Box source{{from[column].x, from[row + 1].y}, {from[column + 1].x, from[row].y}};
      // Without ends above and below, the outer rows are flat and three parts remain.
      if (part.min.x != part.max.x && part.min.y != part.max.y) AddQuad(texture, part, source, color, look);
    }
}

void Batch::Draw(const Glyph& glyph, const Box& box, Color color, float grow) {
  // On the atlas 0.5 is the character's edge, and the whole range is `range` font sizes long.
  const float range = Font::DistanceRange(), fontSize = box.Size().x / glyph.box.Size().x;
  // One pixel is left around the edge for its soft rim. With a range of 0.2, no growth, a shown
  // size of 50 and pixel 1, 0.1 - 0.02 = 0.08 font sizes are trimmed from each side.
  const float shownSize = fontSize * matrices.back().Turn({1, 0}).Length();
  // What lies further out than the thickened edge needs no drawing.
  const float unused = std::max(0.f, range / 2 - grow - pixel / shownSize);
  const Vector2 inset{unused, unused}, pixels = glyph.area.Size() / glyph.box.Size();
  AddQuad(&Font::Atlas(), {box.min + inset * fontSize, box.max - inset * fontSize},
          {glyph.area.min + inset * pixels, glyph.area.max - inset * pixels}, color,
          {0.5f - grow / range, range * shownSize / pixel});
}

void Batch::Fill(const Box& box, Color color) { AddQuad(nullptr, box, {}, color, {}); }

void Batch::Triangles(const Sprite* sprite, std::span<const Painter::Vertex> vertices,
                      std::span<const std::uint16_t> indices) {
  // Clears the spot of an earlier sprite; without a sprite the triangles are then plain colour.
  spot = {};
  if (sprite && !TakeSpot(*sprite, {})) return;
  const Vector2 full = FullSize(spot.texture), low{spot.area.min.x, spot.area.max.y};
  const Vector2 way = spot.area.Size() * Vector2{1, -1};
  std::array<Vertex, 3> triangle;
  for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
    for (std::size_t corner = 0; corner < 3; ++corner) {
      const Painter::Vertex& vertex = vertices[indices[i + corner]];
      // Vertices count from 0 to 1 upwards: in an area from 0 to 64, (0, 0) leads to (0, 64) and
      // (1, 1) to (64, 0).
      triangle[corner] = Corner(matrices.back() * vertex.position, (low + way * vertex.texture) / full,
                                Tint(spot.texture, vertex.color), {item->grey, 0});
    }
    AddShape(spot.texture, triangle);
  }
}

// The new matrix acts first on a point, then those below it.
void Batch::Push(const Matrix& matrix) { matrices.push_back(matrices.back() * matrix); }
void Batch::Pop() { matrices.pop_back(); }

// Corners go to the screen at once, so a later Push or Pop doesn't move the cut. Each side becomes
// an edge of its own, which is right for shapes without dents only.
void Batch::Cut(std::span<const Vector2> corners) {
  cuts.push_back(edges.size());
  std::vector<Vector2> points;
  for (const Vector2 corner : corners) points.push_back(matrices.back() * corner);
  // Twice the area, below zero when the corners run clockwise.
  float area = 0;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const Vector2 a = points[i], b = points[(i + 1) % points.size()];
    area += a.x * b.y - a.y * b.x;
  }
  // Nothing fits into a flat shape.
  if (area == 0) return edges.push_back({{}, -1});
  for (std::size_t i = 0; i < points.size(); ++i) {
    const Vector2 a = points[i], side = points[(i + 1) % points.size()] - a;
    // Points outwards whichever way the corners run. For a bottom side from (0, 0) to (1, 0),
    // running anticlockwise, it is (0, -1), and a point at y = -1 lies 1 beyond.
    const Vector2 normal = area < 0 ? Vector2{-side.y, side.x} : Vector2{side.y, -side.x};
    edges.push_back({normal, normal.x * a.x + normal.y * a.y});
  }
}

void Batch::Uncut() {
  edges.resize(cuts.back());
  cuts.pop_back();
}

// --- Into the lists

bool Batch::TakeSpot(const Sprite& sprite, Color color, float scale) {
  // Asked for before the alpha is looked at, so that an invisible sprite is sought too.
  spot = pages.Find(sprite, scale);
  return item->alpha * color.a > 0 && !(spot.coming && item->isTiny);
}

// Pictures lose their colours on the card, all else does here.
Color Batch::Tint(const Texture* texture, Color color) const {
  color.a *= item->alpha;
  return IsPicture(texture) ? color : Greyed(color, item->grey);
}

void Batch::AddQuad(const Texture* texture, const Box& box, const Box& area, Color color, Vector2 look) {
  const Matrix& matrix = matrices.back();
  const Vector2 full = FullSize(texture);
  // The box's lower side takes the area's greater y, as the texture's rows run downwards.
  const Vector2 low = area.min / full, high = area.max / full;
  color = Tint(texture, color);
  const std::array<Vertex, 4> corners = {Corner(matrix * box.min, {low.x, high.y}, color, look),
                                         Corner(matrix * Vector2{box.max.x, box.min.y}, high, color, look),
                                         Corner(matrix * box.max, {high.x, low.y}, color, look),
                                         Corner(matrix * Vector2{box.min.x, box.max.y}, low, color, look)};
  AddShape(texture, corners);
}

void Batch::AddShape(const Texture* texture, std::span<const Vertex> corners) {
  shape.assign(corners.begin(), corners.end());
  for (const Edge& edge : edges)
    if (!CutOff(edge)) return;
  Box covered{shape[0].position, shape[0].position};
  for (const Vertex& corner : shape) covered = covered.With(corner.position);
  // Tested after the cuts, so a shape whose visible rest lies off the screen is dropped as well.
  if (!covered.Overlaps(screen)) return;
  if (texture == spot.texture) SpritePages::Need(spot);
  // Whatever was gathered before is covered up, so its calls and the pages it needed are given up.
  // The covering shape has no texture and loses nothing by it.
  if (HidesAllBehind(texture, covered)) {
    ForgetAll();
    pages.NeedNothing();
  }
  shapeSpot = shapeMask ? pages.Find(*shapeMask->shape) : SpritePages::Spot{};
  // Has to follow both ForgetAll, which sets the number to 0, and the search for the mask's spot,
  // which goes into it.
  AddShapeToLook(texture);

  Call& call = CallFor(texture, covered);
  const auto first = static_cast<std::uint32_t>(call.vertices.size());
  call.vertices.insert(call.vertices.end(), shape.begin(), shape.end());
  // A fan around the first corner, which fits because cuts leave no dents. Five corners from 10 on
  // give 10 11 12, 10 12 13 and 10 13 14.
  for (std::uint32_t i = 2; i < shape.size(); ++i)
    call.indices.insert(call.indices.end(), {first, first + i - 1, first + i});
}

// As the ground of the loading screen does.
bool Batch::HidesAllBehind(const Texture* texture, const Box& covered) const {
  // Unturned, uncut and with four corners, the shape fills its whole covered box; otherwise the
  // box could reach the screen's corners while gaps remain.
  const Matrix& matrix = matrices.back();
  return !texture && !shapeMask && edges.empty() && shape.size() == 4 && matrix.b == 0 && matrix.c == 0 &&
         covered.Contains(screen.min) && covered.Contains(screen.max) &&
         std::ranges::all_of(shape, [](const Vertex& corner) { return corner.color[3] == 255; });
}

// Takes off what lies beyond the edge; false when nothing is left.
bool Batch::CutOff(const Edge& edge) {
  const auto isBeyond = [&](const Vertex& corner) { return edge.Beyond(corner.position) > 0; };
  if (std::none_of(shape.begin(), shape.end(), isBeyond)) return true;
  cutShape.clear();
  for (std::size_t i = 0; i < shape.size(); ++i) {
    const Vertex &from = shape[i], &to = shape[(i + 1) % shape.size()];
    const float before = edge.Beyond(from.position), after = edge.Beyond(to.position);
    if (before <= 0) cutShape.push_back(from);
    // Adds the point where the side crosses the edge. From -1 to 3 that is -1 / -4, a quarter of
    // the way.
    if ((before > 0) != (after > 0)) cutShape.push_back(Between(from, to, before / (before - after)));
  }
  shape.swap(cutShape);
  return shape.size() > 2;
}

// The last list that fits, unless something drawn after it lies below. What may move joins nothing that stands still.
Batch::Call& Batch::CallFor(const Texture* texture, const Box& covered) {
  // Only pictures need a list of their own when grey; other colours were greyed in Tint and can
  // share.
  const Kind kind{texture, shapeMask, IsPicture(texture) && item->grey > 0};
  for (auto call = calls.rbegin(); call != calls.rend() - static_cast<std::ptrdiff_t>(ground.calls); ++call) {
    if (call->kind == kind) {
      // One box for each run of the same drawable keeps the list short. A box grown too large
      // merely leads to an extra call.
      if (call->last == item->drawable) {
        call->covered.back() = call->covered.back().With(covered.min).With(covered.max);
      } else {
        call->covered.push_back(covered);
        call->last = item->drawable;
      }
      return *call;
    }
    // Joining a list further back would put the shape beneath this call, which it overlaps, so the
    // search ends and a new call begins.
    if (std::any_of(call->covered.begin(), call->covered.end(), [&](const Box& box) { return box.Overlaps(covered); }))
      break;
  }
  SpritePages::Need(shapeSpot);
  return calls.emplace_back(Call{kind, shapeSpot, {}, {}, {covered}, item->drawable});
}
