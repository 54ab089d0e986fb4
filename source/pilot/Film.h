#pragma once

#include <string>

#include "engine/Box.h"
#include "engine/Texture.h"

// Pictures of the screen, 50 ms apart, side by side on one sheet: shows how something moves. Those of a
// film over six seconds lie further apart.
class Film {
 public:
  // Takes that part of the screen, in canvas units. One that nobody will look at only takes its time.
  Film(std::string file, float seconds, Box part, bool isSeen);

  // Called after each frame of so many sixtieths of a second; one out of `pace` of these is kept.
  void Watch(int sixtieths);
  bool IsFull() const { return frames >= lastFrame; }
  bool Save() const;

 private:
  void Keep(const Texture& screen);

  std::string file;
  Box part;
  bool isSeen;
  int frames = 0;
  int pictures = 0;
  int lastFrame;
  int pace;

  int columns;
  int width;  // of one picture, in pixels
  int height;
  Texture::Pixels sheet;
};
