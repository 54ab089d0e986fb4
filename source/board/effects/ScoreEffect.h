#pragma once

#include <string>
#include <string_view>

#include "board/effects/AnimationEffect.h"

class Text;

// The score of a hit, floating up from its place.
class ScoreEffect final : public AnimationEffect {
 public:
  void Describe(Fields& f) override;

  // Nothing is shown for a score below 1. Without a template the first one serves.
  static void ShowScore(Vector2 position, int score, ItemColor color, float scale = 1,
                        ScoreEffect* reference = nullptr);
  static ScoreEffect* Emit(std::string_view text, ItemColor color, Vector2 position, float scale = 1,
                           ScoreEffect* reference = nullptr);

  void SetScore(std::string_view text);

  Ref<Text> label;
};
