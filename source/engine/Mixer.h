#pragma once

#include <string_view>

class SoundSource;

// The sound device and the loudness of groups of sources.
class Mixer {
 public:
  // Opens the sound card, or a silent one that only keeps time.
  static void Open(bool silent);
  static void Close();
  static bool IsSilent();
  // All sounds stand still while the app lies in the background.
  static void Pause(bool paused);
  // Seconds as sounds count them: those of the clock, without pauses of the app.
  static double Time();

  // In dB; false when it was never set.
  static bool GetVolume(std::string_view group, float& decibels);
  static void SetVolume(std::string_view group, float decibels);
  // What that does to a sound; 1 when it was never set.
  static float Loudness(std::string_view group);

  // A source that plays something from now on.
  static void Add(SoundSource* source);
  // The engine's part of a frame.
  static void Update();
};
