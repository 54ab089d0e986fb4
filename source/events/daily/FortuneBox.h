#pragma once

#include "engine/Component.h"

class Button;
class ClipPlayer;
class Slider;
class Text;

// The box beside the fortune wheel. It fills with the spins; full, it shakes until it is tapped, and pays.
class FortuneBox final : public Component {
 public:
  void Describe(Fields& f) override;
  // Fills up to the spins that are counted.
  void UpdateBoxFill();
  void Open();
  bool IsOpening() const { return isOpening; }

  Ref<Slider> fill;
  Ref<Text> count;
  Ref<ClipPlayer> picture;

 private:
  void PayOut();  // called by the clip that opens it

  bool isOpening = false;
};
