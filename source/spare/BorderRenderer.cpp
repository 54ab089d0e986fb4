/*
 * Builds one mesh of flat rectangles for the borders between cells. The lists of lines and the
 * offsets, scales and picture places are fields, filled by the scene or by the Rebuild that takes
 * lists. The other Rebuild empties the mesh and adds upright bars, level bars and then corner
 * pieces, whose places are worked out from the ends of the lines. After a change to a field it has
 * to be called again, as nothing here watches them.
 */
#include "spare/BorderRenderer.h"

#include <algorithm>

#include "board/Project.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"

template struct Registered<BorderRenderer>;

void BorderRenderer::Describe(Fields& f) {
  f("verticalBorders", verticalBorders)("horizontalBorders", horizontalBorders);
  f("vBorderOffset", vBorderOffset)("vBorderScale", vBorderScale);
  f("hBorderOffset", hBorderOffset)("hBorderScale", hBorderScale);
  f("corners", corners)("cornerOffset", cornerOffset)("cornerScale", cornerScale);
  f("vB", vB)("hB", hB)("cR", cR);
}

void BorderRenderer::OnFirstFrame() { Rebuild(); }

void BorderRenderer::Rebuild(std::vector<int2> vertical, std::vector<int2> horizontal) {
  // The lists are kept in the fields, so a later Rebuild without arguments draws the same lines.
  verticalBorders = std::move(vertical);
  horizontalBorders = std::move(horizontal);
  Rebuild();
}

namespace {

Vector2 ToVector(int2 cell) { return {static_cast<float>(cell.x), static_cast<float>(cell.y)}; }

// A piece of the picture, given by its lower left and its upper right place on it.
void AddPiece(Mesh& mesh, Vector2 center, Vector2 size, Vector2 from, Vector2 to) {
  // The number of vertices so far is where this piece's four begin. Indices have 16 bits, so one
  // mesh can address 65536 vertices, or 16384 pieces.
  const auto first = static_cast<std::uint16_t>(mesh.vertices.size());
  for (const Vector2 corner : {Vector2{0, 0}, Vector2{1, 0}, Vector2{0, 1}, Vector2{1, 1}}) {
    // Corners run from 0 to 1, so taking off a half puts the piece around its center. Sizes are in
    // cells until slot_offset scales them: an upright line at (2, 3) with the default scale and no
    // offset spans x 1.9 to 2.1 and y 3 to 4.
    mesh.vertices.push_back((center + (corner - Vector2{0.5f, 0.5f}) * size) * Project::main->slot_offset);
    mesh.uv1.push_back(from + (to - from) * corner);
  }
  // Two triangles that share the diagonal between corners 1 and 2.
  for (const int corner : {1, 0, 2, 2, 3, 1}) mesh.triangles.push_back(static_cast<std::uint16_t>(first + corner));
}

bool Contains(const std::vector<int2>& list, int2 cell) {
  return std::find(list.begin(), list.end(), cell) != list.end();
}

// Where lines begin and end, each point once.
std::vector<int2> EndsOf(const std::vector<int2>& horizontal, const std::vector<int2>& vertical) {
  std::vector<int2> ends;
  const auto add = [&ends](const std::vector<int2>& lines, int2 step) {
    for (const int2 line : lines) {
      // A line with no neighbour before it begins a run, and one with none after it ends it. Level
      // lines at (0, 0) and (1, 0) give the points (0, 0) and (2, 0), but not (1, 0) between them.
      // An upright line that ends at (1, 0) still adds that point, as each direction is looked at
      // by itself.
      if (!Contains(lines, line - step) && !Contains(ends, line)) ends.push_back(line);
      if (!Contains(lines, line + step) && !Contains(ends, line + step)) ends.push_back(line + step);
    }
  };
  add(horizontal, int2::right);
  add(vertical, int2::up);
  return ends;
}

}  // namespace

void BorderRenderer::Rebuild() {
  Mesh& mesh = object->GetOrAdd<MeshRenderer>()->mesh;
  mesh.Clear();
  // A scale with a 0 in either direction switches off that kind of piece.
  const auto hasSize = [](Vector2 size) { return size.x != 0 && size.y != 0; };
  // The picture counts from its upper left; upright bars and corners show it upside down.
  if (hasSize(vBorderScale))
    for (const int2 line : verticalBorders)
      AddPiece(mesh, ToVector(line) + Vector2{0, 0.5f} + vBorderOffset, vBorderScale, {vB.min.x, 1 - vB.min.y},
               {vB.max.x, 1 - vB.max.y});
  if (hasSize(hBorderScale))
    for (const int2 line : horizontalBorders)
      AddPiece(mesh, ToVector(line) + Vector2{0.5f, 0} + hBorderOffset, hBorderScale, {hB.min.x, 1 - hB.max.y},
               {hB.max.x, 1 - hB.min.y});
  if (corners && hasSize(cornerScale))
    for (const int2 end : EndsOf(horizontalBorders, verticalBorders))
      AddPiece(mesh, ToVector(end) + cornerOffset, cornerScale * Vector2{1, -1}, {cR.min.x, 1 - cR.min.y},
               {cR.max.x, 1 - cR.max.y});
}

// Empties the stored lists as well as the mesh, so a later Rebuild doesn't bring the old borders
// back.
void BorderRenderer::Clear() { Rebuild({}, {}); }
