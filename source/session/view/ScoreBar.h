#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "session/view/StarType.h"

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
