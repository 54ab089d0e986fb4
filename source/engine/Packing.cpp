#include "engine/Packing.h"

#include <algorithm>

bool Packing::Put(int pictureWidth, int pictureHeight, int& x, int& y) {
  std::size_t best = edge.size();
  for (std::size_t i = 0; i < edge.size() && edge[i].x + pictureWidth <= width; ++i)
    if (const int top = TopAt(i, pictureWidth); top + pictureHeight <= height && (best == edge.size() || top < y)) {
      best = i;
      y = top;
    }
  if (best == edge.size()) return false;
  x = edge[best].x;

  // The picture covers the steps below it, the last one perhaps in part.
  const int right = x + pictureWidth;
  auto covered = edge.begin() + static_cast<std::ptrdiff_t>(best);
  const auto end = std::find_if(covered, edge.end(), [&](const Step& step) { return step.x + step.width > right; });
  if (end != edge.end() && end->x < right) {
    end->width -= right - end->x;
    end->x = right;
  }
  edge.insert(edge.erase(covered, end), {x, y + pictureHeight, pictureWidth});
  return true;
}

// The highest place for a picture that begins at that step.
int Packing::TopAt(std::size_t first, int pictureWidth) const {
  int top = 0;
  for (std::size_t i = first; i < edge.size() && edge[i].x < edge[first].x + pictureWidth; ++i)
    top = std::max(top, edge[i].y);
  return top;
}
