#pragma once

#include "engine/Color.h"
#include "foundation/kit/ComponentAssistant.h"

class Image;

// A picture over the whole screen that takes on the colour of the player's chain.
class ColoredBackground final : public ComponentAssistant<ColoredBackground> {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFrame() override;

  static void SetTargetColor(Color color, float part);
  static void SetEmpty();

  Color emptyColor;
  float delay = 0.3f;

 private:
  Ref<Image> image;
  Color currentColor;
  Color targetColor;
  double actionTime = 0;
};
