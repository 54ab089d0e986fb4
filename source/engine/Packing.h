#pragma once

#include <vector>

// Finds room for pictures on one large one: each goes where its lower edge comes out highest.
class Packing {
 public:
  Packing(int width, int height) : width(width), height(height), edge{{0, 0, width}} {}

  // Where the picture's upper left corner goes; false when there is no room left.
  bool Put(int pictureWidth, int pictureHeight, int& x, int& y);
  // Makes room below.
  void Grow(int newHeight) { height = newHeight; }

 private:
  // What is taken ends here, from left to right.
  struct Step {
    int x, y, width;
  };

  int TopAt(std::size_t first, int pictureWidth) const;

  int width, height;
  std::vector<Step> edge;
};
