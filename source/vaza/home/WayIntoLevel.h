#pragma once

#include <vector>

#include "engine/Component.h"

class Image;
class PanelController;
struct Sprite;

// How the home goes over into a level: a garden slides in, and a sign hangs before it while it loads. Lies beside the
// home's controller.
class WayIntoLevel final : public Component {
 public:
  void Describe(Fields& f) override;

  // Into the level that was chosen. It is paid once the screen is covered.
  Routine<> Go();

 private:
  static Routine<bool> TapWithin(float seconds);
  void LowerSign();

  Ref<PanelController> garden;
  Ref<Image> veil, sign;
  std::vector<const Sprite*> signs;
  bool isSignGone = false;
};
