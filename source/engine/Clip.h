#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Ease.h"

// A recorded animation: values of an object and its children over time. Clips are written in text files
// under assets/clips; ARCHITECTURE.md tells how.
struct Clip {
  struct Key {
    float time;
    float value;
    Ease ease = Ease::InOutSine;  // on the way to this key
  };
  // A rectangle's x and y count from its anchors.
  enum class Property { x, y, scaleX, scaleY, scale, rotation, alpha, active };
  struct Track {
    std::string path;  // the child that moves; empty for the object itself
    Property property;
    std::vector<Key> keys;

    float At(float time) const;
  };
  struct Call {
    float time;
    std::string operation;  // of a component on the object, as in "SoundShot(pop)"
  };

  std::string name;
  float length = 0;
  bool loops = false;
  std::vector<Track> tracks;
  std::vector<Call> calls;

  // "Crate/Idle" is the clip Idle in the file Crate. None when there is none of that name.
  static const Clip* Find(std::string_view name);
  // The clips of one file's text. Throws when it is not written as it should be.
  static std::vector<Clip> Parse(std::string_view file, std::string_view text);
};
