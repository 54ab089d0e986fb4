/*
 * Turns a list of cells into one mesh of floor tiles, frame strips and corner pieces. Builder
 * first makes tiles that share their corner points, then finds where the outline runs, moves it by
 * the offsets, and only then sets the frame against it, since corners and strips read the moved
 * points. Assemble sorts the faces and numbers the points at the very end. The side settings are
 * in cells and are scaled by slot_offset.
 */
#include "board/SlotRenderer.h"

#include <algorithm>
#include <array>
#include <list>
#include <map>
#include <set>
#include <stdexcept>

#include "board/MeshRenderer.h"
#include "board/Project.h"
#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<SlotRenderer>;

void SlotRenderer::Describe(Fields& f) {
  f("offsetLeft", offsetLeft)("offsetRight", offsetRight)("offsetTop", offsetTop)("offsetBottom", offsetBottom);
  f("sizeLeft", sizeLeft)("sizeRight", sizeRight)("sizeTop", sizeTop)("sizeBottom", sizeBottom);
  f("oTL", oTL)("oTR", oTR)("oBL", oBL)("oBR", oBR)("iTL", iTL)("iTR", iTR)("iBL", iBL)("iBR", iBR);
  f("BL", BL)("BR", BR)("BB", BB)("BT", BT);
}

// --- Settings by side

float SlotRenderer::Size(Side side) const {
  // Sides count round from Right, straight and slanted by turns, so half the number picks one of
  // four: Top is 2 and gives entry 1. A value beyond the eight sides makes at throw.
  const std::array sizes{sizeRight, sizeTop, sizeLeft, sizeBottom};
  return sizes.at(static_cast<std::size_t>(side) / 2);
}

float SlotRenderer::Offset(Side side) const {
  const std::array offsets{offsetRight, offsetTop, offsetLeft, offsetBottom};
  return offsets.at(static_cast<std::size_t>(side) / 2);
}

// The floor lies to the left of a right strip.
const Box& SlotRenderer::StripPlace(Side side) const {
  const std::array places{&BL, &BB, &BR, &BT};
  return *places.at(static_cast<std::size_t>(side) / 2);
}

// Outer corners have the name of the one above or below, inner ones of the one beside.
const Box& SlotRenderer::CornerPlace(Side side, bool isOuter) const {
  const std::array outer{&oBR, &oBL, &oTL, &oTR}, inner{&iTL, &iTR, &iBR, &iBL};
  return *(isOuter ? outer : inner).at(static_cast<std::size_t>(side) / 2);
}

// --- The mesh

class SlotRenderer::Builder {
 public:
  Builder(const SlotRenderer& renderer, float cellSize) : renderer(renderer), cellSize(cellSize) {}

  Mesh Build() {
    for (const int2 slot : renderer.slots) AddCell(slot);
    // A pulled outline leaves a gap between tiles that touch only at a corner, so they are parted
    // before the borders are found. Otherwise they stay joined and get their inner pieces
    // afterwards, as those are added to the borders.
    const bool isPulledIn = std::any_of(Utils::straightSides.begin(), Utils::straightSides.end(),
                                        [this](Side side) { return renderer.Offset(side) > 0; });
    if (isPulledIn) PartDiagonals();
    FindBorders();
    if (!isPulledIn) AddPinchCorners();
    PullOutline();
    for (const Side side : Utils::slantedSides) AddCorners(side);
    for (const Side side : Utils::straightSides) AddStrips(side);
    return Assemble();
  }

 private:
  struct Point {
    Vector2 position;
    // Tiles keep this value, which lies outside the 0 to 1 of the frame's picture; AddPiece sets a
    // real place.
    Vector2 uv2{-1, 0};
    std::uint16_t id = 0;
  };
  struct Face {
    int sortID;
    Point *bl, *br, *tl, *tr;

    // Gives the pointer itself, so that a corner can be swapped for another point. Meant for
    // slanted sides, as anything unknown ends at br.
    Point*& Corner(Side side) {
      return side == Side::TopRight ? tr : side == Side::TopLeft ? tl : side == Side::BottomLeft ? bl : br;
    }
    std::array<Point*, 2> Edge(Side side) const {
      if (side == Side::Right) return {br, tr};
      if (side == Side::Top) return {tr, tl};
      if (side == Side::Left) return {bl, tl};
      return {bl, br};
    }
  };
  struct Cell {
    int2 coord;
    std::set<Side> near;
    Face face;
  };
  // isOuter counts only for slanted sides; strips don't look at it.
  struct Border {
    Cell* cell;
    Side side;
    bool isOuter;
  };

  bool Has(int2 coord) const {
    return std::find(renderer.slots.begin(), renderer.slots.end(), coord) != renderer.slots.end();
  }
  static Vector2 Way(Side side) { return {static_cast<float>(Utils::X(side)), static_cast<float>(Utils::Y(side))}; }

  Point* NewPoint(Vector2 position) { return &points.emplace_back(Point{.position = position}); }
  // Tiles share their corners, so that the outline moves as one.
  Point* SharedPoint(int2 corner) {
    Point*& shared = corners[corner];
    if (!shared) shared = NewPoint(Vector2{static_cast<float>(corner.x), static_cast<float>(corner.y)} * cellSize);
    return shared;
  }

  void AddCell(int2 coord) {
    if (byCoord.contains(coord)) throw std::invalid_argument("A cell of the floor comes twice: " + coord.ToString());
    Cell& cell = cells.emplace_back(Cell{.coord = coord, .near = {}, .face = {}});
    // Faces are drawn by rising sortID, upper rows first and each row from left to right: (3, 2)
    // gets -197, (4, 2) -196 and (3, 1) -97. This order holds for rows of up to 100 cells.
    cell.face = {coord.x - 100 * coord.y, SharedPoint(coord), SharedPoint(coord + int2::right),
                 SharedPoint(coord + int2::up), SharedPoint(coord + int2::one)};
    for (const Side side : Utils::allSides)
      if (Has(coord + side)) cell.near.insert(side);
    byCoord[coord] = &cell;
  }

  // Two tiles that touch only at a corner become shapes of their own.
  void PartDiagonals() {
    for (Cell& cell : cells)
      for (const Side side : {Side::TopRight, Side::TopLeft}) {
        if (!cell.near.contains(side) || cell.near.contains(Utils::Horizontal(side)) || cell.near.contains(Side::Top))
          continue;
        // The other two cells at this corner are missing, so only the diagonal neighbour still
        // uses the old point. Looking at the two upper sides alone meets each pair once.
        Point*& corner = cell.face.Corner(side);
        corner = NewPoint(corner->position);
        cell.near.erase(side);
        // With both forgetting each other, FindBorders gives each an outer corner here.
        byCoord.at(cell.coord + side)->near.erase(Utils::MirrorSide(side));
      }
  }

  void FindBorders() {
    for (Cell& cell : cells)
      for (const Side side : Utils::allSides) {
        if (cell.near.contains(side)) continue;
        const bool before = cell.near.contains(Utils::RotateSide(side, 1)),
                   after = cell.near.contains(Utils::RotateSide(side, -1));
        // A slanted side is a corner only if the straight sides next to it are both there (inner)
        // or both missing (outer). With just one of them, the outline runs straight past.
        if (Utils::IsStraight(side) || before == after) borders.push_back({&cell, side, !before});
      }
  }

  // Without a pulled outline, corners that touch get an inner piece on either side.
  void AddPinchCorners() {
    // Counted beforehand, because the loop adds cells to the list that it walks through.
    const std::size_t count = cells.size();
    auto cell = cells.begin();
    for (std::size_t i = 0; i < count; ++i, ++cell)
      for (const Side side : {Side::TopRight, Side::TopLeft}) {
        const Side across = Utils::Horizontal(side);
        if (!cell->near.contains(side) || cell->near.contains(across) || cell->near.contains(Side::Top)) continue;
        for (const auto& [place, piece] :
             {std::pair(across, Utils::RotateSide(side, side == Side::TopRight ? 2 : -2)),
              std::pair(Side::Top, Utils::RotateSide(side, side == Side::TopRight ? -2 : 2))}) {
          Cell& extra = cells.emplace_back(Cell{.coord = cell->coord + place, .near = {}, .face = cell->face});
          // Stands in for the empty cell beside or above, of which only the corner at the pinch is
          // needed. Seen from there the missing diagonal is an inner corner, so AddCorners can
          // treat it like the others.
          extra.face.Corner(piece) = cell->face.Corner(side);
          borders.push_back({&extra, piece, false});
          extras.insert(&extra);
        }
      }
  }

  void PullOutline() {
    for (const Side side : Utils::straightSides) {
      // A set, because neighbouring tiles share points: each may move only once per side. An outer
      // corner is still moved by both of its sides, one after the other.
      std::set<Point*> moved;
      for (const Border& border : borders)
        if (border.side == side)
          for (Point* point : border.cell->face.Edge(side)) moved.insert(point);
      for (Point* point : moved) point->position -= Way(side) * (cellSize * renderer.Offset(side));
    }
  }

  Face& AddPiece(int sortID, Vector2 center, Vector2 size, const Box& place) {
    const auto corner = [&](float x, float y) {
      Point* point = NewPoint(center + Vector2{x - 0.5f, y - 0.5f} * size);
      // Position and picture run the same way, so the piece's lower left point shows the place's
      // min and its upper right one its max.
      point->uv2 = place.min + place.Size() * Vector2{x, y};
      return point;
    };
    return pieces.emplace_back(Face{sortID, corner(0, 0), corner(1, 0), corner(0, 1), corner(1, 1)});
  }

  void AddCorners(Side side) {
    const Vector2 size =
        Vector2{renderer.Size(Utils::Horizontal(side)), renderer.Size(Utils::Vertical(side))} * cellSize;
    // A corner is as wide as the upright strip and as high as the level one; if either has no
    // width, there is nothing to join.
    if (size.x == 0 || size.y == 0) return;
    for (const Border& border : borders)
      if (border.side == side)
        AddPiece(border.cell->face.sortID, border.cell->face.Corner(side)->position + Way(side) * size / 2, size,
                 renderer.CornerPlace(side, border.isOuter));
  }

  void AddStrips(Side side) {
    const float width = renderer.Size(side) * cellSize;
    if (width == 0) return;
    const bool isUpright = Utils::X(side) != 0;
    for (const Border& border : borders) {
      if (border.side != side) continue;
      const auto [p, q] = border.cell->face.Edge(side);
      const Vector2 length = p->position - q->position;
      // The strip is as long as the edge after pulling, so it fits the moved outline.
      const Vector2 size = isUpright ? Vector2{width, std::abs(length.y)} : Vector2{std::abs(length.x), width};
      Face& strip = AddPiece(border.cell->face.sortID, (p->position + q->position) / 2 + Way(side) * (width / 2), size,
                             renderer.StripPlace(side));
      // Where a diagonal neighbour's strip meets this one, it makes room for it.
      for (const int turn : {-1, 1}) {
        if (!border.cell->near.contains(Utils::RotateSide(side, turn))) continue;
        // For a Top strip with a neighbour at TopRight, end is Right, and it gives way by
        // sizeLeft, the width of that neighbour's left strip. With a cell size of 1 and a sizeLeft
        // of 0.2 it ends at 0.8, and the inner corner piece fills the rest.
        const Side end = Utils::RotateSide(side, 2 * turn);
        for (Point* point : strip.Edge(end))
          point->position -= Way(end) * (cellSize * renderer.Size(Utils::MirrorSide(end)));
      }
    }
  }

  Mesh Assemble() {
    std::vector<Face> faces;
    for (const Cell& cell : cells)
      if (!extras.contains(&cell)) faces.push_back(cell.face);
    faces.insert(faces.end(), pieces.begin(), pieces.end());
    // Pieces carry the sortID of their cell and were put in after the tiles. A stable sort keeps
    // that order, so a tile comes before its own frame.
    std::stable_sort(faces.begin(), faces.end(), [](const Face& a, const Face& b) { return a.sortID < b.sortID; });

    Mesh mesh;
    for (Point& point : points) {
      // Ids have 16 bits, enough for 65,536 points.
      point.id = static_cast<std::uint16_t>(mesh.vertices.size());
      mesh.vertices.push_back(point.position);
      // In cells, so the floor's picture runs on from tile to tile: an unmoved tile at (2, 3)
      // spans 2 to 3 and 3 to 4.
      mesh.uv1.push_back(point.position / cellSize);
      mesh.uv2.push_back(point.uv2);
    }
    for (const Face& face : faces)
      for (const Point* corner : {face.br, face.bl, face.tl, face.tl, face.tr, face.br})
        mesh.triangles.push_back(corner->id);
    return mesh;
  }

  const SlotRenderer& renderer;
  const float cellSize;
  // Faces, borders and the maps hold pointers to points and cells, so these live in lists, which
  // don't move their elements when they grow.
  std::list<Point> points;
  std::map<int2, Point*> corners;
  std::list<Cell> cells;
  std::map<int2, Cell*> byCoord;
  std::set<const Cell*> extras;  // only hold a corner, and aren't drawn
  std::vector<Border> borders;
  std::list<Face> pieces;
};

void SlotRenderer::Rebuild(std::vector<int2> cells) {
  // Kept, so that the other Rebuild can make the mesh again for the same cells after a setting has
  // changed.
  slots = std::move(cells);
  Rebuild();
}

void SlotRenderer::Rebuild() {
  // A Builder gathers its points as it goes and is good for one mesh, so each rebuild takes a
  // fresh one. An empty list of cells gives an empty mesh.
  object->GetOrAdd<MeshRenderer>()->mesh = Builder(*this, Project::main->slot_offset).Build();
}
