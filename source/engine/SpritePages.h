#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/Box.h"
#include "engine/PackedSheet.h"
#include "engine/Packing.h"

class Texture;
struct Sprite;

// Gathers the sprites that are shown on a few large textures, whatever sheets they come from: so a
// screen takes little memory and few calls. What was shown once stays there until space is short.
class SpritePages {
 public:
  struct Spot {
    const Texture* texture = nullptr;
    Box area;  // in pixels from the upper left corner
  };

  // Called before each frame; `pixel` is the size of one in canvas units.
  void Begin(float pixel);
  // Where the sprite lies, or will lie after Load. `scale` tells how large a pixel of its sheet is shown.
  Spot Find(const Sprite& sprite, float scale = 1);
  // Brings the pixels of the sprites that are new in this frame. False when there are none.
  bool Load();

 private:
  struct Page {
    std::unique_ptr<Texture> texture;
    Packing packing;
  };
  // A sprite in the size in which the screen shows it, or fine lines would break up.
  struct Copy {
    float scale;
    Spot spot;
    bool isShown = false;  // in this frame
  };
  struct Newcomer {
    const Sprite* sprite;
    float scale;
    Spot spot;
    std::vector<std::uint8_t> pixels;
  };

  // A new screen brings sprites of the same few for some frames.
  struct Sheet {
    PackedSheet pixels;
    int neededIn = 0;  // the last frame that did
  };

  PackedSheet& SheetOf(const std::string& name);
  static void CopyAll(PackedSheet& sheet, std::span<Newcomer> sprites);
  float CopyScale(const Sprite& sprite, float scale) const;
  Spot MakeRoom(Vector2 size);

  std::vector<Page> pages;
  std::unordered_map<const Sprite*, std::vector<Copy>> copies;
  std::vector<Newcomer> newcomers;
  std::map<std::string, Sheet> sheets;
  int frame = 0;
  float pixel = 1;
  float keptPixels = 0, shownPixels = 0;
};
