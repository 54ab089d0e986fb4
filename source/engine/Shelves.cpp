#include "engine/Shelves.h"

bool Shelves::Put(int pictureWidth, int pictureHeight, int& x, int& y) {
  Shelf* best = nullptr;
  for (Shelf& shelf : shelves)
    if (shelf.height >= pictureHeight && shelf.used + pictureWidth <= width && (!best || shelf.height < best->height))
      best = &shelf;
  // A low picture on a high shelf is a waste while there is room for a new one.
  const bool canAdd = top + pictureHeight <= height && pictureWidth <= width;
  if (canAdd && (!best || best->height > pictureHeight * 5 / 4)) {
    best = &shelves.emplace_back(Shelf{top, pictureHeight, 0});
    top += pictureHeight;
  }
  if (!best) return false;
  x = best->used;
  y = best->y;
  best->used += pictureWidth;
  return true;
}
