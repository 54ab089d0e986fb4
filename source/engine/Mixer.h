#pragma once

#include <string_view>

// The sound device and the loudness of groups of sources.
class Mixer {
 public:
  // Opens the sound card, or a silent one that only keeps time.
  static void Open(bool silent);
  static void Close();

  // In dB; false when it was never set.
  static bool GetVolume(std::string_view group, float& decibels);
  static void SetVolume(std::string_view group, float decibels);

  // The engine's part of a frame.
  static void Update();
};
