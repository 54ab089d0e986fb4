#pragma once

#include "engine/Color.h"
#include "engine/Component.h"

class Image;

// Turns a picture while something is awaited, also while the game stands still. "Common/Spinner" has one.
class LoadingSpinnerController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFrame() override;
  void SetSpinnerColor(Color color);

  Ref<Image> imgSpinner;     // without one the child "img_spinner", or else its own
  float spinnerSpeed = 180;  // degrees a second, clockwise
  bool isLoading = true;
};
