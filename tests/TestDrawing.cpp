/*
 * Checks drawing at three depths: the order in which things are drawn, the pixels that come out,
 * and the packing and reading of textures. Tests of order run without a picture and compare names
 * from back to front. Those with the Picture fixture draw a real frame, capture it and turn chosen
 * points into letters, so that a whole scene is compared as a short string. The helpers at the top
 * build the scenes; textures made by Paint belong to the test and must outlive the sprites that
 * point to them. The last tests write small files byte by byte to reach each way in which a sheet
 * can be stored.
 */
#include "GameFixture.h"
#include "engine/Batch.h"
#include "engine/Blur.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/CanvasGroup.h"
#include "engine/DrawOrder.h"
#include "engine/Image.h"
#include "engine/Mask.h"
#include "engine/PackedSheet.h"
#include "engine/Packing.h"
#include "engine/Rectangle.h"
#include "engine/Renderer.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/SortingGroup.h"
#include "engine/SpriteCopy.h"
#include "engine/SpriteMask.h"
#include "engine/SpriteRenderer.h"
#include "engine/Texture.h"

namespace {

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1}, white{1, 1, 1, 1};

SceneObject* MakeSprite(const char* name, SceneObject* parent, int order, SortingLayer layer = SortingLayer::Default) {
  SceneObject* object = SceneObject::Make(name, parent);
  auto* sprite = object->Add<SpriteRenderer>();
  sprite->sortingOrder = order;
  sprite->sortingLayer = layer;
  return object;
}

// The box is relative to the middle of the parent. Without a sprite the image is a plain area of
// its colour.
Image* MakeImage(const char* name, SceneObject* parent, Box box, Color color = white) {
  SceneObject* object = SceneObject::Make(name, parent);
  auto* rect = object->Add<Rectangle>();
  rect->SetSize(box.Size());
  rect->anchoredPosition = box.Center();
  auto* image = object->Add<Image>();
  image->color = color;
  return image;
}

SceneObject* MakeCanvas(const char* name = "canvas", SceneObject* parent = nullptr) {
  SceneObject* object = SceneObject::Make(name, parent);
  object->Add<Canvas>();
  return object;
}

std::string NamesBackToFront() {
  std::string names;
  // Built anew at each call, so changes made since the last one are seen.
  const DrawOrder order;
  for (const DrawOrder::Item& item : order.Items()) names += item.drawable->object->name + " ";
  return names;
}

// A texture of colours, one letter a pixel.
std::unique_ptr<Texture> Paint(int width, const std::string& letters) {
  Texture::Pixels pixels;
  // Each letter gives four bytes: 'r' becomes 255 0 0 255, 'w' four times 255, and a space four
  // zeros, which is fully clear.
  for (const char letter : letters)
    for (const char part : {'r', 'g', 'b', 'a'}) {
      const bool isOn = letter == 'w' || letter == part || (letter != ' ' && part == 'a');
      pixels.push_back(isOn ? 255 : 0);
    }
  // The height follows from the count of letters, which must be a multiple of the width. The
  // lambda holds its own copy of the pixels, as the local one is gone when the texture asks for
  // them.
  return std::make_unique<Texture>(width, static_cast<int>(letters.size()) / width, [pixels] { return pixels; });
}

// A screen of 200 x 150 pixels, each 10 canvas units.
struct Picture {
  Picture() {
    Engine::Start({.drawing = true, .width = 200, .height = 150});
    REQUIRE(Renderer::IsOpen());
  }
  ~Picture() { Engine::Stop(); }

  // What is seen at points of the screen, in canvas units: r g b w, a dot for the ground, a question
  // mark for anything else.
  static std::string At(const std::vector<Vector2>& points) {
    // The scene is drawn first, so what a test has just changed is in the picture.
    Engine::Frame(0.02f);
    const std::unique_ptr<Texture> frame = Renderer::Capture();
    const Texture::Pixels pixels = frame->Read();
    std::string seen;
    for (const Vector2 point : points) {
      // Canvas units start in the middle and go up, pixels start at the top left and go down. With
      // 10 units a pixel, {-150, 150} becomes 850 and 600, that is pixel 85, 60.
      const Vector2 pixelAt = Vector2{1000 + point.x, 750 - point.y} / Screen::UnitsPerPixel();
      const int x = static_cast<int>(pixelAt.x), y = static_cast<int>(pixelAt.y);
      const std::uint8_t* pixel = &pixels[static_cast<std::size_t>(y * frame->Width() + x) * 4];
      // One decimal digit for each channel: red gives 100, green 10, blue 1 and white 111.
      const int number = (pixel[0] > 250) * 100 + (pixel[1] > 250) * 10 + (pixel[2] > 250);
      // Each channel has to be exactly 0 or 255, so anything mixed or blurred becomes a question
      // mark. Black passes this test, but its number 0 has no letter and gives a question mark
      // too.
      const bool isPure = pixel[0] % 255 == 0 && pixel[1] % 255 == 0 && pixel[2] % 255 == 0;
      const bool isGround = pixel[0] == 46 && pixel[1] == 23;
      seen += isGround        ? '.'
              : !isPure       ? '?'
              : number == 100 ? 'r'
              : number == 10  ? 'g'
              : number == 1   ? 'b'
              : number == 111 ? 'w'
                              : '?';
    }
    return seen;
  }
};

}  // namespace

TEST_CASE_FIXTURE(Game, "layer, then order, then the tree decide what covers what") {
  MakeSprite("d", nullptr, 5);
  MakeSprite("a", nullptr, -1);
  // Both have the order 0, so the tree decides and the child covers its parent.
  MakeSprite("c", MakeSprite("b", nullptr, 0), 0);
  // The lowest order of all, yet in front, because the layer is compared first.
  MakeSprite("e", nullptr, -9, SortingLayer::Chips);
  CHECK(NamesBackToFront() == "a b c d e ");
}

TEST_CASE_FIXTURE(Game, "a sorting group moves as one") {
  SceneObject* group = SceneObject::Make("group");
  group->Add<SortingGroup>()->sortingOrder = 1;
  // Orders inside a group count only there: 100 doesn't lift this sprite over "over", which has 2
  // against the group's 1.
  MakeSprite("front", group, 100);
  MakeSprite("back", group, -100);
  SceneObject* inner = SceneObject::Make("inner", group);
  // The inner group keeps the order 0 and so lies between -100 and 100; the 200 of "high" has no
  // effect outside of it.
  inner->Add<SortingGroup>();
  MakeSprite("high", inner, 200);
  MakeSprite("over", nullptr, 2);
  MakeSprite("under", nullptr, 0);
  CHECK(NamesBackToFront() == "under back high front over ");
}

TEST_CASE_FIXTURE(Game, "canvases sort by their own order, and those inside them on request") {
  SceneObject* window = MakeCanvas("window");
  window->Get<Canvas>()->sortingLayer = SortingLayer::TopLayerCanvas;
  SceneObject* nested = MakeCanvas("nested", window);
  MakeImage("inside", nested, {});
  MakeImage("after", window, {});
  SceneObject* home = MakeCanvas("home");
  MakeImage("counter", home, {});
  // In the same layer as the window, but with order 1 against 0, so it covers the window's images.
  MakeSprite("board", nullptr, 1, SortingLayer::TopLayerCanvas);
  CHECK(NamesBackToFront() == "counter inside after board ");

  // Now the nested canvas uses its own layer, the default one, and leaves its window for the back.
  // There it ties with "home" and comes first, as it does in the tree.
  nested->Get<Canvas>()->overrideSorting = true;
  CHECK(NamesBackToFront() == "inside counter after board ");
  window->SetActive(false);
  home->Destroy();
  CHECK(NamesBackToFront() == "board ");
}

TEST_CASE_FIXTURE(Game, "a canvas covers every screen, and cameras show the world beside it") {
  SceneObject* canvas = MakeCanvas();
  Screen::SetPixels(1024, 768);
  // The canvas keeps its 2000 x 1500 units whatever the count of pixels, here with the same 4:3
  // shape.
  CHECK(canvas->Rect()->Size() == Vector2{2000, 1500});
  SceneObject* corner = MakeImage("corner", canvas, Box::Around({990, 740}, {20, 20}))->object;
  // 100 canvas units are one unit of the world: 990 / 100 = 9.9.
  CHECK(corner->Position().x == doctest::Approx(9.9));

  auto* camera = SceneObject::Make("camera")->Add<Camera>();
  camera->object->tag = "MainCamera";
  camera->object->SetPosition({3, 0});
  // Half of the 7.5 that would show the full height of 15, so everything appears twice as large.
  // {4, 1} is {1, 1} from the camera, times 100, times 2: {200, 200}.
  camera->size = 7.5f / 2;
  CHECK(camera->ToScreen({4, 1}) == Vector2{200, 200});
  CHECK(camera->ToWorld({200, 200}) == Vector2{4, 1});
  auto* second = SceneObject::Make("second")->Add<Camera>();
  second->layers = {"Board"};
  SceneObject* chip = MakeSprite("chip", nullptr, 0);
  CHECK(Camera::For(*chip) == camera);
  // A camera that names the object's layer is preferred to the main one.
  chip->layer = "Board";
  CHECK(Camera::For(*chip) == second);
}

TEST_CASE_FIXTURE(Picture, "pictures, colours and groups come out as they should") {
  SceneObject* canvas = MakeCanvas();
  const std::unique_ptr<Texture> texture = Paint(2, "rgbw");
  MakeImage("picture", canvas, Box::Around({0, 0}, {400, 400}))->sprite = &texture->AsSprite();
  // The middle of each quarter lies at 100; these points are further out and well inside the edge
  // at 200. They are read like the letters of Paint: upper left, upper right, lower left, lower
  // right.
  const std::vector<Vector2> quarters = {{-150, 150}, {150, 150}, {-150, -150}, {150, -150}};
  CHECK(At(quarters) == "rgbw");

  SUBCASE("a faded group shows what lies behind") {
    auto* group = MakeImage("cover", canvas, Box::Around({0, 0}, {400, 400}), blue)->object->Add<CanvasGroup>();
    CHECK(At(quarters) == "bbbb");
    group->alpha = 0;
    CHECK(At(quarters) == "rgbw");
  }
  SUBCASE("the picture turns and is mirrored with its object") {
    SceneObject* picture = canvas->Find("picture");
    picture->SetLocalRotation(90);
    // A positive angle turns against the clock: the green of the upper right comes to the upper
    // left, and the white follows to the upper right.
    CHECK(At(quarters) == "gwrb");
    picture->SetLocalRotation(0);
    picture->SetLocalScale({-1, 1});
    CHECK(At(quarters) == "grwb");
  }
}

TEST_CASE_FIXTURE(Picture, "fills show a part of a picture") {
  auto* image = MakeImage("bar", MakeCanvas(), Box::Around({0, 0}, {400, 400}), green);
  // 0.4 of 400 units is 160, from -200 to -40. That takes in the points at -150 and leaves out
  // those at 150.
  image->fillAmount = 0.4f;
  const std::vector<Vector2> quarters = {{-150, 150}, {150, 150}, {-150, -150}, {150, -150}};
  image->fill = Image::Fill::Horizontal;
  CHECK(At(quarters) == "g.g.");
  image->fill = Image::Fill::Vertical;
  CHECK(At(quarters) == "..gg");
  image->fill = Image::Fill::Radial;
  // 0.4 of a turn is 144 degrees, enough for the two corners on the right and for neither on the
  // left.
  CHECK(At(quarters) == ".g.g");
  image->fillAmount = 0;
  CHECK(At(quarters) == "....");
}

TEST_CASE_FIXTURE(Picture, "what lies behind a blur melts, what lies before it stays sharp") {
  // At 5 units a pixel, the points 20 units from the edge are 4 pixels away from it, near enough
  // to be mixed by the blur.
  Screen::SetPixels(400, 300);
  SceneObject* canvas = MakeCanvas();
  MakeImage("upper half", canvas, {{-1000, 0}, {1000, 750}}, green);
  SceneObject* blur = SceneObject::Make("blur", canvas);
  blur->Add<Rectangle>()->SetSize({2000, 1500});
  blur->Add<Blur>();
  MakeImage("before it", canvas, {{500, -100}, {700, 100}}, blue);
  // Far above, just above, just below and far below the edge of the green, then two points 10
  // units inside opposite corners of the blue image.
  const std::vector<Vector2> downwards = {{0, 600}, {0, 20}, {0, -20}, {0, -600}, {510, 90}, {690, -90}};
  CHECK(At(downwards) == "g??.bb");
  blur->SetActive(false);
  CHECK(At(downwards) == "gg..bb");
}

TEST_CASE_FIXTURE(Picture, "masks hide what lies outside of them") {
  // Solid at the upper left and lower right, clear in the other two quarters.
  const std::unique_ptr<Texture> shape = Paint(2, "w  w");
  // The last point lies outside of the 200 x 200 masks and shows whether anything gets past them.
  const std::vector<Vector2> quarters = {{-90, 90}, {90, 90}, {-90, -90}, {90, -90}, {-150, 150}};

  SUBCASE("by their box") {
    SceneObject* canvas = MakeCanvas();
    Image* outer = MakeImage("outer", canvas, Box::Around({0, 0}, {200, 200}), blue);
    outer->object->Add<Mask>();
    // Reaches from the middle far beyond the mask on the right, so the left half stays blue and
    // the red is cut off at 100.
    MakeImage("inner", outer->object, {{0, -300}, {300, 300}}, red);
    CHECK(At(quarters) == "brbr.");
  }
  SUBCASE("by their shape") {
    SceneObject* canvas = MakeCanvas();
    Image* outer = MakeImage("outer", canvas, Box::Around({0, 0}, {200, 200}));
    outer->sprite = &shape->AsSprite();
    outer->object->Add<Mask>()->byShape = true;
    // Larger than the mask on each side, so what is seen of it has the mask's shape and nothing
    // else.
    MakeImage("inner", outer->object, Box::Around({0, 0}, {600, 600}), red);
    CHECK(At(quarters) == "r..r.");
  }
  SUBCASE("sprites by a range of the order") {
    const std::unique_ptr<Texture> pixel = Paint(1, "g");
    auto* mask = SceneObject::Make("mask")->Add<SpriteMask>();
    mask->sprite = &shape->AsSprite();
    // Makes the shape of 2 pixels 200 canvas units wide, which leaves the fifth point outside.
    mask->object->SetLocalScale(100);
    // The mask is meant for sprites of order 3 and no others; below, the sprite moves to 4 and
    // back to show this.
    mask->lowestOrder = mask->highestOrder = 3;
    auto* sprite = MakeSprite("sprite", nullptr, 3)->Get<SpriteRenderer>();
    sprite->sprite = &pixel->AsSprite();
    // 4 units of the world are 400 of the canvas, so without a mask the sprite covers all five
    // points.
    sprite->size = {4, 4};
    CHECK(At(quarters) == "ggggg");
    sprite->masking = SpriteRenderer::Masking::InsideMask;
    CHECK(At(quarters) == "g..g.");
    sprite->masking = SpriteRenderer::Masking::OutsideMask;
    CHECK(At(quarters) == ".gg.g");
    sprite->sortingOrder = 4;
    // Out of the mask's range there is nothing to be hidden by, so OutsideMask shows the whole
    // sprite.
    CHECK(At(quarters) == "ggggg");
    sprite->masking = SpriteRenderer::Masking::InsideMask;
    // InsideMask, on the other hand, shows nothing when no mask is meant for the sprite, while
    // InsideIfMasked below then shows it whole.
    CHECK(At(quarters) == ".....");
    sprite->masking = SpriteRenderer::Masking::InsideIfMasked;
    CHECK(At(quarters) == "ggggg");
    sprite->sortingOrder = 3;
    mask->sprite = nullptr;  // a plain box over the upper half
    mask->size = {2, 1};
    mask->object->SetPosition({0, 1});
    // The size {2, 1} doubled is 4 x 2, and around {0, 1} it reaches from 0 up to 2.
    mask->object->SetLocalScale(2);
    CHECK(At(quarters) == "gg..g");
  }
}

TEST_CASE_FIXTURE(Picture, "what shares a texture takes one call, but never slips under what it covers") {
  const std::unique_ptr<Texture> first = Paint(1, "r"), second = Paint(1, "g");
  SceneObject* canvas = MakeCanvas();
  // The pairs stand 100 apart and are 80 wide, so no pair touches the next. The red ones can
  // therefore be drawn together before the green ones.
  for (int i = 0; i < 10; ++i) {
    const float x = static_cast<float>(i * 100 - 500);
    MakeImage("below", canvas, Box::Around({x, 0}, {80, 80}))->sprite = &first->AsSprite();
    MakeImage("above", canvas, Box::Around({x, 0}, {40, 40}))->sprite = &second->AsSprite();
  }
  CHECK(At({{-499, 1}, {-499, 31}, {401, 1}, {401, 31}}) == "grgr");
  // Drawn strictly in the order of the tree, the twenty images would change their texture each
  // time.
  CHECK(Renderer::DrawCalls() == 2);
  // Has the texture of the first call but lies over a green one. Joining that call would put it
  // underneath, so it takes a third.
  MakeImage("top", canvas, Box::Around({-500, 0}, {20, 20}))->sprite = &first->AsSprite();
  CHECK(At({{-499, 1}, {-499, 15}}) == "rg");
  CHECK(Renderer::DrawCalls() == 3);
}

TEST_CASE_FIXTURE(Picture,
                  "what stands still behind something that moves is known, and seen as it is when it changes") {
  Screen::SetPixels(400, 300);
  const std::unique_ptr<Texture> texture = Paint(1, "g");
  SceneObject* canvas = MakeCanvas();
  Image* still = MakeImage("still", canvas, {{-1000, 0}, {1000, 750}});
  still->sprite = &texture->AsSprite();
  SceneObject* blur = SceneObject::Make("blur", canvas);
  blur->Add<Rectangle>()->SetSize({2000, 1500});
  blur->Add<Blur>();
  Image* mover = MakeImage("mover", canvas, Box::Around({-500, 600}, {100, 100}), blue);
  // Kept through all rounds, because it has to compare frames to find out what stands still. Its
  // calls go in the order Begin, Draw for each item from back to front, Finish.
  Batch batch;
  for (int i = 0; i < 40; ++i) {
    // 40 steps of 10 units bring it from -500 to -100.
    mover->object->Rect()->anchoredPosition.x += 10;
    Engine::Frame(0.02f);
    const DrawOrder order;
    batch.Begin(Screen::Size(), Screen::UnitsPerPixel());
    for (const DrawOrder::Item& item : order.Items()) batch.Draw(item);
    batch.Finish();
  }
  CHECK(batch.Calls().size() == 3);
  // The still image and the blur before the mover; the mover's own call can't be among them.
  CHECK(batch.StillGround().calls == 2);

  const std::vector<Vector2> points = {{-500, 600}, {-100, 600}, {-500, -600}};
  // The mover has left the first point without a trace and is now at the second.
  CHECK(At(points) == "gb.");
  SUBCASE("another colour") {
    still->color = {0, 0, 0, 1};
    // Green times black is black, for which At has no letter.
    CHECK(At(points) == "?b.");
    still->sprite = nullptr;
    still->color = red;
    CHECK(At(points) == "rb.");
  }
  SUBCASE("another place") {
    // Moves the image from the upper half to the lower one, so both the place it leaves and the
    // place it enters must change.
    still->object->Rect()->anchoredPosition.y -= 750;
    CHECK(At(points) == ".bg");
  }
  SUBCASE("another screen") {
    // What was kept for 400 x 300 pixels doesn't fit here; the picture has to be the same at the
    // new size.
    Screen::SetPixels(800, 600);
    CHECK(At(points) == "gb.");
  }
  SUBCASE("nothing") {
    still->object->SetActive(false);
    CHECK(At(points) == ".b.");
  }
}

TEST_CASE("pictures are read from and written to files") {
  // 128 letters are 8 rows of 16, so the upper half is red and the lower one blue.
  const std::unique_ptr<Texture> picture = Paint(16, std::string(128, 'r') + std::string(128, 'b'));
  const std::string file = picture->EncodeJpeg(90);
  const std::unique_ptr<Texture> read = Texture::Decode(file);
  REQUIRE(read);
  CHECK(read->AsSprite().size == Vector2{16, 16});
  const Texture::Pixels pixels = read->Read();
  // JPEG doesn't keep exact values, hence 240 and not 255. The last pixel's blue is the last byte
  // but one, before its alpha.
  CHECK(pixels[0] > 240);
  CHECK(pixels[pixels.size() - 2] > 240);

  // A file cut short, one with a proper PNG signature and nothing valid behind it, and an empty
  // one each give no texture.
  CHECK_FALSE(Texture::Decode(file.substr(0, 100)));
  CHECK_FALSE(Texture::Decode("\x89PNG\r\n\x1a\nbroken"));
  CHECK_FALSE(Texture::Decode(""));
}

TEST_CASE("pictures packed on a large one never overlap, and little room is lost") {
  constexpr int size = 512;
  Packing packing(size, size);
  std::vector<bool> isTaken(size * size);
  int taken = 0, overlaps = 0;
  for (int i = 0; i < 1000; ++i) {
    // Widths from 8 to 67 and heights from 8 to 57 in a mixed but repeatable order; the second
    // picture is 15 x 19.
    const int width = 8 + i * 7 % 60, height = 8 + i * 11 % 50;
    int left = 0, top = 0;
    // One that finds no room doesn't end the loop, since a smaller one may still fit.
    if (!packing.Put(width, height, left, top)) continue;
    REQUIRE((left >= 0 && top >= 0 && left + width <= size && top + height <= size));
    for (int y = top; y < top + height; ++y)
      for (int x = left; x < left + width; ++x) {
        // Adds one for each pixel that an earlier picture already holds.
        overlaps += isTaken[y * size + x];
        isTaken[y * size + x] = true;
      }
    taken += width * height;
  }
  CHECK(overlaps == 0);
  // At least four fifths of the 262144 pixels must be used, that is more than 209715.
  CHECK(taken > size * size * 8 / 10);
}

TEST_CASE(
    "A sheet is read whether it is packed in tiles or, as older packages are, in bands; what is broken is clear") {
  // Four bytes, the lowest first. One char is enough for the small numbers of this test.
  const auto number = [](char value) { return std::string{value, 0, 0, 0}; };
  // A block of LZ4 may hold plain bytes behind their count; each pixel has four of one letter.
  const auto block = [&number](const std::string& letters) {
    std::string pixels;
    for (const char letter : letters) pixels += std::string(4, letter);
    const auto size = static_cast<char>(pixels.size());
    // The upper half of the first byte holds counts below 15; from 15 on it is full and the next
    // byte holds the rest. "cf" is 8 bytes and gives 0x80, "abde" is 16 and gives 0xF0 and 1.
    const std::string count =
        size < 15 ? std::string{static_cast<char>(size << 4)} : std::string{'\xF0', static_cast<char>(size - 15)};
    return number(static_cast<char>(count.size() + pixels.size())) + count + pixels;
  };
  const auto read = [](const std::string& file, Box area) {
    std::string found;
    const std::vector<std::uint8_t> pixels =
        PackedSheet(file).Read(static_cast<int>(area.min.x), static_cast<int>(area.min.y), static_cast<int>(area.max.x),
                               static_cast<int>(area.max.y));
    // The first byte of each pixel stands for all four; a clear pixel becomes a dash. The area's
    // max isn't part of it.
    for (std::size_t i = 0; i < pixels.size(); i += 4) found += pixels[i] ? static_cast<char>(pixels[i]) : '-';
    return found;
  };
  // Three rows of "abc", "def" and "ghi".
  const std::string size = number(3) + number(3);
  // Tiles have an edge of 2, so a sheet of 3 x 3 falls into four, smaller at the right and at the
  // bottom.
  const std::string tiles = "LVST" + size + number(2) + block("abde") + block("cf") + block("gh") + block("i");
  // Here the 2 is the count of rows in a band, and the last band holds the one row left over.
  const std::string bands = "LVSB" + size + number(2) + block("abcdef") + block("ghi");
  const std::string whole = "LVSH" + size + block("abcdefghi");
  for (const std::string& file : {tiles, bands, whole}) {
    CHECK(read(file, {{0, 0}, {3, 3}}) == "abcdefghi");
    // This area touches all four tiles and both bands, so their parts must be put together in the
    // right places.
    CHECK(read(file, {{1, 1}, {3, 3}}) == "efhi");
    CHECK(read(file, {{2, 0}, {3, 1}}) == "c");
  }
  // The last tile takes 4 + 1 + 4 bytes, so without 6 of them it is lost, but the other tiles
  // remain. The last band holds a whole row, which is lost with it.
  CHECK(read(tiles.substr(0, tiles.size() - 6), {{0, 0}, {3, 3}}) == "abcdefgh-");
  CHECK(read(bands.substr(0, bands.size() - 6), {{0, 0}, {3, 3}}) == "abcdef---");
  // 16 bytes are the name, the two sizes and the length of the block, without any pixels.
  CHECK(read(whole.substr(0, 16), {{0, 0}, {3, 3}}) == "---------");
  for (const char* file : {"LVST", "LVSB", "no sheet at all", ""}) CHECK(PackedSheet(file).Width() == 0);
}

TEST_CASE("A smaller copy of a sprite keeps its colour up to the edge, and what lies beside it stays out") {
  const std::string pixels(8 * 8 * 4, '\xC8');
  // The length bytes 2 and 1 make 2 + 256 = 258: two bytes of count and 256 of pixels. The count
  // is 15 + 0xF1, which is 15 + 241 = 256.
  PackedSheet sheet("LVSH" + std::string{8, 0, 0, 0, 8, 0, 0, 0, 2, 1, 0, 0} + "\xF0\xF1" + pixels);
  for (const float scale : {1.f, 0.5f, 0.3f}) {
    // The sprite's 4 pixels become 4, 2 and, from 1.2 rounded up, 2 again, with a border on both
    // sides.
    const int size = static_cast<int>(std::ceil(4 * scale)) + 2 * SpriteCopy::border;
    // The sprite is the middle of the sheet, with 2 pixels of the same colour around it.
    const std::vector<std::uint8_t> copy = SpriteCopy::Make(sheet, {{2, 2}, {6, 6}}, scale, size, size);
    const auto at = [&](int x, int y) { return static_cast<int>(copy[(static_cast<std::size_t>(y) * size + x) * 4]); };
    const int inside = SpriteCopy::border;
    CHECK(at(inside, inside) == 200);
    CHECK(at(inside - 1, inside) > 100);        // so that the edge isn't drawn too dark
    CHECK(at(0, 0) == (scale == 1 ? 200 : 0));  // further off than the sheet's own border
  }
}
