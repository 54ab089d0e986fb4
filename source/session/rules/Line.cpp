/*
 * Turns a list of points into the mesh of the MeshRenderer on the same object. Edits only raise
 * changed, and OnFrame rebuilds once for however many came since the last frame. Thread goes
 * through Smoothed into BuildRibbon, the other types go to BuildPieces, and both ask GetPoint for
 * neighbours past the ends. Code that writes a public field such as type or thickness directly
 * raises no flag and has to call Refresh itself.
 */
#include "session/rules/Line.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"

template struct Registered<Line>;

void Line::Describe(Fields& f) {
  f("type", type)("smooth", smooth)("smoothPower", smoothPower)("thickness", thickness)("loop", loop);
  f("points", points);
}

void Line::OnFrame() {
  if (std::exchange(changed, false)) Refresh();
}

// --- Points

void Line::AddPoint(Vector2 point) {
  points.push_back(point);
  changed = true;
}

void Line::ChangePoint(int index, Vector2 point) {
  // A negative index becomes a huge unsigned number, so one comparison turns away both ends.
  const auto place = static_cast<std::size_t>(index);
  if (place < points.size() && std::exchange(points[place], point) != point) changed = true;
}

void Line::Clear() {
  points.clear();
  changed = true;
}

void Line::SetLoop(bool closed) { changed |= std::exchange(loop, closed) != closed; }

// One before the first and one behind the last go on as the line does there.
Vector2 Line::GetPoint(int index, const std::vector<Vector2>& list) const {
  const int count = static_cast<int>(list.size());
  if (count < 2) return list.empty() ? Vector2() : list.front();
  // For points (0,0) and (1,0), index -1 gives (-1,0) and index 2 gives (2,0); a loop gives the
  // opposite end instead.
  if (index < 0) return loop ? list.back() : list[0] * 2 - list[1];
  if (index >= count) return loop ? list.front() : list.back() * 2 - list[list.size() - 2];
  return list[static_cast<std::size_t>(index)];
}

// --- Meshes

namespace {

float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }

// Two triangles between the last four vertices.
void AddQuad(Mesh& mesh) {
  const auto k = static_cast<std::uint16_t>(mesh.vertices.size() - 4);
  // Both triangles wind the same way. With six vertices in a ribbon k is 2, so the new pair joins
  // the one before it.
  for (const int corner : {0, 1, 2, 3, 2, 1}) mesh.triangles.push_back(static_cast<std::uint16_t>(k + corner));
}

}  // namespace

void Line::Refresh() {
  auto* renderer = object->Get<MeshRenderer>();
  if (!renderer) return;
  renderer->mesh.Clear();
  if (type == ConnectionType::Thread)
    BuildRibbon(renderer->mesh);
  else
    BuildPieces(renderer->mesh);
}

// Curves through the inner points, which leave each one at right angles to its bisector.
std::vector<Vector2> Line::Smoothed() const {
  if (smooth < 2 || points.size() < 3) return points;
  std::vector<Vector2> tangents(points.size());
  for (std::size_t i = 1; i + 1 < points.size(); ++i) {
    const Vector2 back = (points[i - 1] - points[i]).Normalized(), ahead = (points[i + 1] - points[i]).Normalized();
    const Vector2 bisector = (back + ahead).Normalized();
    const Vector2 tangent{bisector.y, -bisector.x};
    // Two directions are at right angles to the bisector; this keeps the one that goes on along
    // the path.
    tangents[i] = Dot(tangent, ahead) < 0 ? -tangent : tangent;
  }

  std::vector<Vector2> smoothed;
  for (std::size_t i = 0; i + 1 < points.size(); ++i) {
    const Vector2 from = points[i], to = points[i + 1];
    const float reach = Distance(from, to) * smoothPower;
    const Vector2 leaving = from + tangents[i] * reach, arriving = to - tangents[i + 1] * reach;
    for (int step = 0; step < smooth; ++step) {
      // t stops short of 1, because the next curve starts on that same point: three points with
      // smooth 4 give 4 + 4 + 1 = 9.
      const float t = static_cast<float>(step) / static_cast<float>(smooth), rest = 1 - t;
      smoothed.push_back(from * (rest * rest * rest) + leaving * (3 * rest * rest * t) + arriving * (3 * rest * t * t) +
                         to * (t * t * t));
    }
  }
  smoothed.push_back(points.back());
  return smoothed;
}

// Two vertices for each point; the ribbon gets wider where it turns, so that it looks even.
void Line::BuildRibbon(Mesh& mesh) const {
  const std::vector<Vector2> path = Smoothed();
  if (path.size() < 2) return;
  float length = 0;
  const auto addPair = [&](Vector2 left, Vector2 right) {
    mesh.vertices.insert(mesh.vertices.end(), {left, right});
    mesh.uv1.insert(mesh.uv1.end(), {{1, length}, {0, length}});
    if (mesh.vertices.size() >= 4) AddQuad(mesh);
  };
  for (int i = 0; i < static_cast<int>(path.size()); ++i) {
    const Vector2 point = GetPoint(i, path);
    const Vector2 back = (GetPoint(i - 1, path) - point).Normalized(),
                  ahead = (GetPoint(i + 1, path) - point).Normalized();
    // The sharper it turns, the smaller is this share. Straight on there is no bisector.
    const Vector2 side = back.Rotated(90);
    Vector2 middle = (back + ahead).Normalized();
    // The sign counts too: where the bisector points away from side, share is negative and the
    // division turns the offset back, so left and right keep their sides. At a right angle share
    // is about 0.71 either way, and a thickness of 1 gives an offset of 0.71 instead of 0.5.
    float share = Dot(middle, side);
    if (std::abs(share) < 0.1f) {
      middle = side;
      share = 1;
    }
    const Vector2 offset = middle * (thickness / 2 / share);
    if (i > 0) length += Distance(point, GetPoint(i - 1, path));
    addPair(point - offset, point + offset);
  }
  if (loop) {
    length += Distance(path.front(), path.back());
    // The first pair comes again, since its first copy stands for length 0 and the closing quad
    // has to end at the full length.
    addPair(mesh.vertices[0], mesh.vertices[1]);
  }
  for (Vector2& place : mesh.uv1) place.y /= length;
}

void Line::BuildPieces(Mesh& mesh) const {
  for (int i = 0; i < static_cast<int>(points.size()); ++i) {
    // Four points give Brick the pieces 0-1 and 2-3. Chain gets 0-1, 1-2 and 2-3, and with loop
    // also the one from the last point to the first, made at i = 0.
    if (type == ConnectionType::Brick ? i % 2 == 0 : i == 0 && !loop) continue;
    const Vector2 from = GetPoint(i - 1, points), to = GetPoint(i, points);
    const Vector2 side = (to - from).Rotated(90).Normalized() * (thickness / 2);
    mesh.vertices.insert(mesh.vertices.end(), {from + side, from - side, to + side, to - side});
    mesh.uv1.insert(mesh.uv1.end(), {{0, 0}, {1, 0}, {0, 1}, {1, 1}});
    AddQuad(mesh);
  }
}
