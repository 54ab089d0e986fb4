#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"

struct Clip;

// Plays clips on its object. On a hidden object nothing plays, so that no wait for an end hangs.
class ClipPlayer final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  // Clips by name: "Crate/Idle" is found as "Idle" too.
  std::vector<const Clip*> clips;
  const Clip* defaultClip = nullptr;  // plays whenever the object is shown

  // False when there is no such clip, or the object is hidden. What the clip before moved, and this one
  // doesn't, goes to where it would have ended.
  bool Play(std::string_view name, float fadeSeconds = 0);
  // For buttons and other clips: "Play(Open)".
  void PlayByName(std::string_view name) { Play(name); }
  void Stop();
  // Any clip, or this one.
  bool IsPlaying(std::string_view name = {}) const;
  const Clip* Find(std::string_view name) const;
  float Length(std::string_view name) const;
  void Add(const Clip* clip);

  // Seconds in the running clip; counts on over loops. After its end it stays there.
  float time = 0;
  float speed = 1;
  bool realTime = false;
  // Puts the object into the pose of the present time.
  void ApplyPose();

  // The engine's part of a frame.
  static void StepAll();

 private:
  void Step();
  bool MayRest();
  void FinishRound(float seconds);
  void MakeCalls(float from, float to);
  void FinishFor(const Clip& next);

  const Clip* current = nullptr;
  bool rests = false;  // after a round of a clip that loops
  float fadeLeft = 0;
  float fadeStep = 1;  // share of the way to the clip's pose that this frame takes
};
