#pragma once

#include <vector>

// Finds room for pictures on one large one: it puts them side by side on shelves of like heights.
class Shelves {
 public:
  Shelves(int width, int height) : width(width), height(height) {}

  // Where the lower corner of the picture goes; false when there is no room left.
  bool Put(int pictureWidth, int pictureHeight, int& x, int& y);
  // Makes room below.
  void Grow(int newHeight) { height = newHeight; }

 private:
  struct Shelf {
    int y, height, used;
  };

  int width, height;
  int top = 0;  // of the next shelf
  std::vector<Shelf> shelves;
};
