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
  // Only tells in the log that the clip has to call DestroyIt.
  void DestroySelf();
};
