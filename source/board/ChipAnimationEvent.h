#pragma once

#include <string_view>

#include "engine/Component.h"

// What clips of board objects can call at marked times, as in "SoundShot(pop)".
class ChipAnimationEvent final : public Component {
 public:
  void Describe(Fields& f) override;
  // Goes over into another clip.
  void PlayAnimation(std::string_view name);
  void SoundShot(std::string_view name);
  void DestroyIt();
  // An old name of old clips.
  void DestroySelf();
};
