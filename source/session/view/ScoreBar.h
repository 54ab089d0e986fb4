#pragma once

#include "board/StarType.h"
#include "engine/Component.h"
#include "engine/Event.h"

class Image;

// The score as a ring that fills up to the third star.
class ScoreBar final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnFrame() override;

  static inline Event<StarType> onStarGet;

  Ref<Image> image;

 private:
  int current = 0;  // stars shown so far
};
