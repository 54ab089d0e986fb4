#pragma once

#include "engine/Component.h"

class LayoutGroup;
class Rectangle;
class Text;
class Tween;

// Slides the goals over the screen when a level starts, then hands over to the panel beside the board.
class GoalPreview final : public Component {
 public:
  void Describe(Fields& f) override;

  void SetInitialAnimation();
  void ShowPreview();
  // A tap by somebody who wants to play.
  void Skip();
  bool IsShowing = false;

  Ref<Rectangle> mask;
  Ref<LayoutGroup> horLayoutGroup;
  Ref<Text> howToPlay;

 private:
  Tween Wipe(float seconds);
  void End();

  bool isSkipped = false;
};
