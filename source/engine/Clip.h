#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Tween.h"

// A recorded animation: values of an object and its children over time. Clips are text files.
struct Clip {
  struct Key {
    float time;
    float value;
    Ease ease = Ease::InOutSine;  // on the way to this key
  };
  struct Track {
    std::string path;      // the child that moves; empty for the object itself
    std::string property;  // x, y, scaleX, scaleY, scale, rotation, alpha, active
    std::vector<Key> keys;
  };
  struct Call {
    float time;
    std::string operation;  // of a component on the object
  };

  std::string name;
  float length = 0;
  bool loops = false;
  std::vector<Track> tracks;
  std::vector<Call> calls;

  // The clip of that name, or none.
  static const Clip* Find(std::string_view name);
};
