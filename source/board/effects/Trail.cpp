/*
 * Remembers where its object has been, newest place first, and draws a fading ribbon through those
 * points. OnLateFrame drops the points that are too old and adds the present one; Draw and Bounds
 * convert the stored world places to the object's own space.
 */
#include "board/effects/Trail.h"

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Painter.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"

template struct Registered<Trail>;

void Trail::Describe(Fields& f) {
  Drawable::Describe(f);
  f("seconds", seconds)("startWidth", startWidth)("endWidth", endWidth)("sprite", sprite);
}

void Trail::OnLateFrame() {
  const double now = Clock::Time();
  while (!points.empty() && now - points.back().time > seconds) points.pop_back();
  const Vector2 place = object->Position();
  // Standing still adds no point, so the old ones run out and the ribbon vanishes.
  if (points.empty() || points.front().position != place) points.push_front({place, now});
}

void Trail::Draw(Painter& painter) {
  if (points.size() < 2) return;
  const Matrix toOwn = object->WorldMatrix().Inverse();
  std::vector<Painter::Vertex> vertices;
  std::vector<std::uint16_t> indices;
  for (std::size_t i = 0; i < points.size(); ++i) {
    // An end point stands in for its missing neighbour, which still leaves a direction.
    const Point &before = points[i ? i - 1 : 0], &after = points[std::min(i + 1, points.size() - 1)];
    const float age = std::min(1.f, static_cast<float>(Clock::Time() - points[i].time) / seconds);
    // Half the width goes to either side: widths 0.3 and 0 at age 0.5 give 0.075.
    const Vector2 side =
        (after.position - before.position).Normalized().Rotated(90) * Lerp(startWidth, endWidth, age) / 2;
    const Color faded = color.WithAlpha(color.a * (1 - age));
    vertices.push_back({toOwn * (points[i].position + side), {age, 0}, faded});
    vertices.push_back({toOwn * (points[i].position - side), {age, 1}, faded});
    if (i == 0) continue;
    // Point 3 adds vertices 6 and 7 and joins them to 4 and 5, as triangles 4-5-6 and 5-7-6.
    const auto first = static_cast<std::uint16_t>(2 * i - 2);
    for (const int corner : {0, 1, 2, 1, 3, 2}) indices.push_back(static_cast<std::uint16_t>(first + corner));
  }
  painter.Triangles(sprite, vertices, indices);
}

Box Trail::Bounds() const {
  Box box;
  const Matrix toOwn = object->WorldMatrix().Inverse();
  for (const Point& point : points) box = box.With(toOwn * point.position);
  return {box.min - Vector2{startWidth, startWidth}, box.max + Vector2{startWidth, startWidth}};
}
