#include "board/MeshRenderer.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Painter.h"
#include "engine/Sprite.h"

template struct Registered<MeshRenderer>;

void MeshRenderer::Describe(Fields& f) {
  Drawable::Describe(f);
  f("picture", picture)("frame", frame)("repeat", repeat);
}

// Triangles of the floor and those of its frame come from two pictures. A floor's picture repeats, but
// on a sheet it can't: each tile finds its own part of it.
void MeshRenderer::Draw(Painter& painter) {
  std::vector<Painter::Vertex> vertices;
  const auto flush = [&](const Sprite* sprite) {
    std::vector<std::uint16_t> indices(vertices.size());
    for (std::size_t i = 0; i < indices.size(); ++i) indices[i] = static_cast<std::uint16_t>(i);
    if (!vertices.empty()) painter.Triangles(sprite, vertices, indices);
    vertices.clear();
  };
  const auto isFrame = [this](std::size_t corner) {
    return !mesh.uv2.empty() && mesh.uv2[mesh.triangles[corner]].x >= 0;
  };
  for (const bool drawsFrame : {false, true}) {
    for (std::size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
      if (isFrame(i) != drawsFrame) continue;
      const std::uint16_t* corners = &mesh.triangles[i];
      const Vector2 middle = (mesh.uv1[corners[0]] + mesh.uv1[corners[1]] + mesh.uv1[corners[2]]) / 3;
      const Vector2 start{std::floor(middle.x / repeat) * repeat, std::floor(middle.y / repeat) * repeat};
      for (int corner = 0; corner < 3; ++corner) {
        const std::uint16_t id = corners[corner];
        // Where the outline turns inwards, a tile reaches a little over its part of the picture.
        const Vector2 onFloor = (mesh.uv1[id] - start) / repeat;
        const Vector2 inside{std::clamp(onFloor.x, 0.f, 1.f), std::clamp(onFloor.y, 0.f, 1.f)};
        vertices.push_back({mesh.vertices[id], drawsFrame ? mesh.uv2[id] : inside, color});
      }
    }
    flush(drawsFrame ? frame : picture);
  }
}

Box MeshRenderer::Bounds() const {
  if (mesh.vertices.empty()) return {};
  Box box{mesh.vertices.front(), mesh.vertices.front()};
  for (const Vector2 vertex : mesh.vertices) box = box.With(vertex);
  return box;
}
