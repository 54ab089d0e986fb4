#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"

struct Clip;

// Plays clips on its object. On a hidden object nothing plays, so that no wait for an end hangs.
class ClipPlayer : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  // Clips by name: "Crate/Idle" is found as "Idle" too.
  std::vector<const Clip*> clips;
  const Clip* defaultClip = nullptr;
  bool playsDefault = true;

  // False when there is no such clip, or the object is hidden.
  bool Play(std::string_view name, float fadeSeconds = 0);
  void Stop();
  // Any clip, or this one.
  bool IsPlaying(std::string_view name = {}) const;
  const Clip* Find(std::string_view name) const;
  float Length(std::string_view name) const;
  void Add(const Clip* clip);

  // Counts on over loops.
  float time = 0;
  float speed = 1;
  bool realTime = false;
  // Puts the object into the pose of the present time.
  void ApplyPose();

  // The engine's part of a frame.
  static void StepAll();

 private:
  void Step();
  const Clip* current = nullptr;
  float fadeLeft = 0;
  float fadeSeconds = 0;
};
