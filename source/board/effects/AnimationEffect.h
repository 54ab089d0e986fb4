/*
 * Declares an effect that lasts as long as one clip, whose name serves both playback and the list
 * of animation names.
 */
#pragma once

#include "board/effects/IEffect.h"

// Plays its clip "Effect" once.
class AnimationEffect : public IEffect, public IAnimated {
 public:
  bool IsComplete() override;
  std::vector<std::string> GetAnimationNames() const override { return {clipName}; }

  static constexpr const char* clipName = "Effect";

 protected:
  void Launch() override;
};
