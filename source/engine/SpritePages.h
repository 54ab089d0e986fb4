#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/Box.h"
#include "engine/Shelves.h"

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

  // Called before each frame.
  void Begin();
  // Where the sprite lies, or will lie after Load. `scale` tells how large a pixel of it is shown:
  // from a half on a copy of half the size serves, or fine lines would break up.
  Spot Find(const Sprite& sprite, float scale = 1);
  // Brings the pixels of the sprites that are new in this frame.
  void Load();

 private:
  struct Page {
    std::unique_ptr<Texture> texture;
    Shelves shelves;
  };
  struct Entry {
    Spot full, half;
    bool isShown = false;  // in this frame
  };

  Spot MakeRoom(Vector2 size);

  std::vector<Page> pages;
  std::unordered_map<const Sprite*, Entry> entries;
  std::vector<const Sprite*> newcomers;
  float shownPixels = 0;
};
