#pragma once

#include "engine/Component.h"

class Text;

// Five stars that fill up to a design's rating, each with a hop.
class StarRating final : public Component {
 public:
  void Describe(Fields& f) override;

  void Show(float stars);
  void CountUp(float stars);
  // "3.46": cut, not rounded.
  static std::string Format(float stars);

  Ref<SceneObject> mask;  // widens over the strip of full stars
  Ref<SceneObject> strip;
  Ref<Text> starRateText;  // may be absent

 private:
  float shown = 0;
};
