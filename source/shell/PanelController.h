#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Tween.h"
#include "engine/Vector2.h"

enum class PanelDirection { UP, DOWN, LEFT, RIGHT };

// A panel that slides in from an edge of the screen and out again. A new slide takes the place of the
// one that runs, whose callback never comes.
class PanelController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  void TweenIn(Callback<> onComplete = {});
  void TweenOut(Callback<> onComplete = {});
  bool IsTweening() const { return isTweening; }
  // The last slide led in.
  bool IsIn() const { return tweenedIn; }
  // How far it is from where it is shown, in canvas units.
  Vector2 WayIn() const;
  // From now on it is shown there, counted from its anchor.
  void HangAt(float x);
  // Where something on a panel, or on none, lies in the world once that panel is in.
  static Vector2 RestingPlace(const SceneObject& object);

  // Invisible and without slides. Needs a canvas group.
  bool Disabled() const { return disabled; }
  void SetDisabled(bool isOff);

  PanelDirection hideDirection = PanelDirection::UP;
  int hideDistance = 250;
  // It stands in the template where it is hidden, not where it is shown.
  bool startInside = false;
  // Hides the object once it is out.
  bool disableOnTweenIn = true;
  // Goes on through a change of scene.
  bool isGlobal = false;
  // Stands still while the game's speed is 0.
  bool timeScaleDependent = false;

 private:
  void Slide(bool in, Callback<> onComplete);
  void SetTakesTouches(bool on);
  Vector2 WayOut() const;

  Tween slide;
  Vector2 initialPosition;
  bool isTweening = false;
  bool tweenedIn = false;
  bool disabled = false;
};
