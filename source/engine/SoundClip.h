#pragma once

#include <string>
#include <string_view>

// A sound or a piece of music, known by its name.
struct SoundClip {
  std::string name;
  float length = 0;  // seconds
  std::string file;

  // By name or by resource path: "bomb", "Sounds/SFX/bomb". None when there is no such file.
  static const SoundClip* Find(std::string_view path);
};
