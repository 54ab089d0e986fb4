#pragma once

#include <cstdint>
#include <list>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/Box.h"
#include "engine/Errand.h"
#include "engine/Packing.h"

class Texture;
struct Sprite;

// Gathers the sprites that are shown on a few large textures, whatever sheets they come from: so a
// screen takes little memory and few calls. What was shown once stays there until space is short.
//
// Other threads unpack the sprites. A frame waits only for those that it can't do without; one with a fixed step waits
// for all, so that scripts always see the same.
class SpritePages {
 public:
  struct Copy;
  struct Spot {
    const Texture* texture = nullptr;
    Box area;                // in pixels from the upper left corner
    Copy* coming = nullptr;  // none of its pixels are there yet
  };

  SpritePages();
  ~SpritePages();

  // Called before each frame; `pixel` is the size of one in canvas units.
  void Begin(float pixel);
  // Where the sprite lies, or will lie. `scale` tells how large a pixel of its sheet is shown.
  Spot Find(const Sprite& sprite, float scale = 1);
  // The frame shows what is still coming there.
  static void Need(const Spot& spot);
  // All that it needed so far lies hidden.
  void NeedNothing();
  // Brings the pixels of what the frame needs, and of some others. False when nothing has changed.
  bool Load();
  bool IsLoading() const { return !deliveries.empty(); }

 private:
  struct Page {
    std::unique_ptr<Texture> texture;
    Packing packing;
    float shown = 0;  // pixels, in this frame
    float taken = 0;  // pixels, since it was empty
    bool isLeaving = false;
  };
  // What one errand brings, from one sheet.
  struct Delivery {
    std::vector<Copy*> copies;
    Errand errand;
  };

  float CopyScale(const Sprite& sprite, float scale) const;
  void NoteShown(Copy& copy) const;
  Copy& Order(const Sprite& sprite, float scale);
  Page& MakeRoom(int width, int height, int& x, int& y);
  void KeepRoom();
  void SendForNewcomers();

  std::list<Page> pages;
  std::unordered_map<const Sprite*, std::list<Copy>> copies;
  std::vector<Copy*> newcomers;  // of this frame
  std::list<Delivery> deliveries;
  int frame = 0;
  float pixel = 1;
};
