/*
 * Checks the meshes built for the board's floor and for outlines by counting their vertices and
 * faces and by looking for vertices at expected places. The fixture sets the frame's sizes and
 * offsets on one renderer, rebuilds it from a list of cells and hands out the resulting mesh.
 * Places are written in cells and scaled to mesh units when they are compared. One test stands
 * apart: it starts the engine with drawing on, renders the floor over a light image and reads the
 * pixels back to find gaps.
 */
#include "BoardFixture.h"
#include "board/MeshRenderer.h"
#include "board/Project.h"
#include "board/SlotRenderer.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Engine.h"
#include "engine/Image.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "engine/Templates.h"
#include "engine/Texture.h"
#include "spare/BorderRenderer.h"

namespace {

// The edge of one cell in mesh units. Place {1.3, 1} is therefore looked for at about {0.91, 0.7}.
constexpr float cell = 0.7f;

struct Floor : Board {
  Floor() { renderer = SceneObject::Make("floor")->Add<SlotRenderer>(); }
  void Frame(float size) { renderer->sizeLeft = renderer->sizeRight = renderer->sizeTop = renderer->sizeBottom = size; }
  // The result refers to the renderer's own mesh, so the next Build changes what an earlier result
  // shows. Copy it to keep it.
  const Mesh& Build(std::vector<int2> cells) {
    renderer->Rebuild(std::move(cells));
    return renderer->object->Get<MeshRenderer>()->mesh;
  }
  SlotRenderer* renderer;
};

bool Has(const Mesh& mesh, Vector2 place) {
  return std::any_of(mesh.vertices.begin(), mesh.vertices.end(),
                     [place](Vector2 vertex) { return Distance(vertex, place * cell) < 0.001f; });
}

}  // namespace

TEST_CASE_FIXTURE(Floor, "The floor is one mesh of tiles with a frame around its outline") {
  CHECK(Build({}).triangles.empty());
  const Mesh& tile = Build({{2, 3}});
  CHECK(tile.vertices.size() == 4);
  CHECK(tile.triangles == std::vector<std::uint16_t>{1, 0, 2, 2, 3, 1});
  // Vertex 3 is the far corner of cell {2, 3}, so uv1 counts in cells across the whole floor. The
  // -1 in uv2 marks a vertex that belongs to a tile and not to a frame piece.
  CHECK(Distance(tile.uv1[3], {3, 4}) < 0.001f);
  CHECK(tile.uv2[0].x == -1);

  struct Case {
    const char* what;
    std::vector<int2> cells;
    float offset;
    std::size_t vertices, faces;
  };
  Frame(0.3f);
  // Tiles share vertices, while each frame piece brings 4 of its own. One tile gives 4 + 8 * 4 =
  // 36 vertices and 1 + 8 faces. Two that touch at a corner have 7 tile vertices and 16 pieces: 8
  // strips, 6 outer corners and 2 inner ones. An offset splits the shared point, which makes 8.
  for (const Case& one :
       {Case{"one tile: four strips, four corners", {{0, 0}}, 0, 36, 9},
        Case{"two in a row share an edge", {{0, 0}, {1, 0}}, 0, 6 + 4 * 10, 12},
        Case{"corners that touch share a point and get inner pieces", {{0, 0}, {1, 1}}, 0, 7 + 4 * 16, 18},
        Case{"pulled in they part", {{0, 0}, {1, 1}}, 0.1f, 8 + 4 * 16, 18}}) {
    CAPTURE(one.what);
    renderer->offsetLeft = renderer->offsetRight = renderer->offsetTop = renderer->offsetBottom = one.offset;
    const Mesh& mesh = Build(one.cells);
    CHECK(mesh.vertices.size() == one.vertices);
    CHECK(mesh.triangles.size() == one.faces * 6);
  }
  // A cell that is listed twice is refused with an exception.
  CHECK_THROWS(Build({{0, 0}, {0, 0}}));
}

TEST_CASE_FIXTURE(Floor, "The frame leaves out sides without a width and makes room in corners") {
  Frame(0.3f);
  renderer->sizeTop = 0;
  // What remains is the tile, three strips and the two lower corners: 6 faces of 6 indices.
  CHECK(Build({{0, 0}}).triangles.size() == 6 * 6);  // no top strip, no upper corners

  Frame(0.3f);
  // The three cells form an angle whose inner corner lies at {1, 1}. The corner piece takes up 0.3
  // there, so the strip starts at 1.3 and not at 1.
  const Mesh& angle = Build({{0, 0}, {1, 0}, {0, 1}});
  CHECK(Has(angle, {1.3f, 1}));  // where the strip over the right tile begins
  CHECK_FALSE(Has(angle, {2.3f, 1.5f}));

  Frame(0);
  // The offset moves the right edge inwards from 1 to 0.9. The uv1 moves along, so the pattern is
  // cut off there and not squeezed.
  renderer->offsetRight = 0.1f;
  const Mesh& pulled = Build({{0, 0}});
  CHECK(Has(pulled, {0.9f, 1}));
  CHECK(pulled.uv1[1].x == doctest::Approx(0.9f));
}

TEST_CASE_FIXTURE(Floor, "Each corner of the frame shows its own piece") {
  Frame(0.4f);
  int pieces = 0;
  // Each piece gets a box shrunk to one point, so all its vertices carry the same number in uv2.
  // The order of this list decides which number the checks below expect, from 1 to 8.
  for (Box* place : {&renderer->oBR, &renderer->oBL, &renderer->oTL, &renderer->oTR, &renderer->iTL, &renderer->iTR,
                     &renderer->iBR, &renderer->iBL}) {
    const float at = static_cast<float>(++pieces);
    *place = {{at, at}, {at, at}};
  }
  // Which piece begins at a place.
  const auto pieceAt = [](const Mesh& mesh, Vector2 place) {
    // Tile vertices carry -1 and are passed over, although they may lie at the same place. As the
    // numbers begin at 1, a result of 0 means that no piece was found.
    for (std::size_t i = 0; i < mesh.vertices.size(); ++i)
      if (mesh.uv2[i].x > 0 && Distance(mesh.vertices[i], place * cell) < 0.001f) return mesh.uv2[i].x;
    return 0.f;
  };
  const Mesh tile = Build({{0, 0}});
  CHECK(pieceAt(tile, {1.4f, 1.4f}) == 1);
  CHECK(pieceAt(tile, {-0.4f, 1.4f}) == 2);
  CHECK(pieceAt(tile, {-0.4f, -0.4f}) == 3);
  CHECK(pieceAt(tile, {1.4f, -0.4f}) == 4);
  // A ring of eight cells around an open one. With a frame of 0.4 the inner corners reach from 1
  // to 1.4 and from 2 back to 1.6.
  const Mesh hole = Build({{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}, {0, 2}, {1, 2}, {2, 2}});
  CHECK(pieceAt(hole, {1.4f, 1.4f}) == 5);
  CHECK(pieceAt(hole, {1.6f, 1.4f}) == 6);
  CHECK(pieceAt(hole, {1.6f, 1.6f}) == 7);
  CHECK(pieceAt(hole, {1.4f, 1.6f}) == 8);
}

TEST_CASE("Nothing shines through the board's floor where its pieces meet") {
  Engine::Start({.drawing = true, .width = 800, .height = 600});
  SceneObject::Make("scene")->Add<Project>();
  SceneObject* light = SceneObject::Make("light");
  auto* canvas = light->Add<Canvas>();
  canvas->sortingLayer = SortingLayer::Default;
  // The order of -1 puts the image behind the floor, where it shows through any gap.
  canvas->sortingOrder = -1;
  light->Add<Image>();
  SceneObject* floor = Templates::Make("Board/SlotRenderer");
  floor->Get<SlotRenderer>()->Rebuild({{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}, {0, 2}, {1, 2}, {2, 2}});
  // Each scale puts the seams at other fractions of a pixel, so a gap that one scale hides can
  // show at another.
  for (const float scale : {1.f, 1.13f, 1.37f, 1.8f, 2.2f}) {
    CAPTURE(scale);
    floor->SetLocalScale(scale);
    Engine::Frame(0.02f);
    const std::unique_ptr<Texture> screen = Renderer::Capture();
    const Texture::Pixels pixels = screen->Read();
    int open = 0, shining = 0;
    for (int y = 0; y < screen->Height(); ++y)
      for (int x = 0; x < screen->Width(); ++x) {
        // Measures from the middle of the screen to the middle of the pixel, with y turned to
        // point up: pixel (0, 0) of 800 x 600 becomes (-399.5, 299.5).
        const Vector2 fromMiddle = Vector2{x + 0.5f - screen->Width() / 2.f, screen->Height() / 2.f - y - 0.5f};
        const Vector2 place = fromMiddle * Screen::UnitsPerPixel() / (Camera::canvasUnits * scale * cell);
        // Only the ring of tiles is looked at. The outer rim and the hole with a small margin are
        // left out: {0.5, 0.5} counts, {1.5, 1.5} doesn't.
        const bool isInside = Box{{0.3f, 0.3f}, {2.7f, 2.7f}}.Contains(place);
        if (!isInside || Box{{0.95f, 0.95f}, {2.05f, 2.05f}}.Contains(place)) continue;
        ++open;
        shining += pixels[(static_cast<std::size_t>(y) * screen->Width() + x) * 4] > 0x3A;
      }
    // Without this a floor that covers no examined pixel would pass the next check for nothing.
    CHECK(open > 1000);
    CHECK(shining == 0);
  }
  Engine::Stop();
}

TEST_CASE_FIXTURE(Floor, "Outlines have a piece at each end of their lines, and one where they meet") {
  auto* outline = SceneObject::Make("outline")->Add<BorderRenderer>();
  // Counts faces, at 6 indices each. One line has itself and two ends, 3. Two lines that meet at
  // an angle have 2 lines and 3 points, 5. Two that follow each other straight on get no piece
  // between them, 4.
  const auto pieces = [outline](std::vector<int2> vertical, std::vector<int2> horizontal) {
    outline->Rebuild(std::move(vertical), std::move(horizontal));
    return outline->object->Get<MeshRenderer>()->mesh.triangles.size() / 6;
  };
  CHECK(pieces({}, {{0, 0}}) == 3);
  CHECK(pieces({{0, 0}}, {{0, 0}}) == 5);
  CHECK(pieces({{0, 0}, {0, 1}}, {}) == 4);
  outline->corners = false;
  CHECK(pieces({}, {{0, 0}}) == 1);
  CHECK(Has(outline->object->Get<MeshRenderer>()->mesh, {1, 0.1f}));
  outline->Clear();
  CHECK(outline->object->Get<MeshRenderer>()->mesh.vertices.empty());
}
