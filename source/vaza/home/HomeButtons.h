#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "vaza/home/HomeButton.h"

// Shows the announced buttons of the home screen (HomeButton.h) in their places.
class HomeButtons final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  // Asks each whether it shows and what it says. A text or a movement begins anew only when it has changed.
  void Refresh();
  // By its name; also one that doesn't show.
  SceneObject* Get(std::string_view name) const;

 private:
  struct Shown {
    const HomeButton::Looks* looks;
    Ref<SceneObject> object;
    HomeButton::Tone tone = HomeButton::Tone::Plain;
    bool isLocked = false;
    bool isCalling = false;
  };
  static void Refresh(Shown& button);
  void ShareSides();

  Ref<SceneObject> left, right, below, besidePlay;
  std::vector<Shown> buttons;
};
