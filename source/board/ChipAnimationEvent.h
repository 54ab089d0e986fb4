#pragma once

#include <string>

#include "engine/Component.h"

// What clips of board objects can call at marked frames.
class ChipAnimationEvent final : public Component {
 public:
  void Describe(Fields& f) override;
  void PlayAnimation();
  void SoundShot();
  void DestroyIt();

  std::string animation;
  std::string sound;
};
