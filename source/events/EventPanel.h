#pragma once

#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"

// A button of a running event in the panel.
class EventPanelButton : public Component {
 public:
  // Before the panel slides in: shows what is new, or hides itself.
  virtual void UpdateView() {}
};

// The buttons of running events, at the right edge: beside the window before a level, and on the screen of a won one.
class EventPanel final : public Component {
 public:
  // Made anew after it was left behind with a level.
  static EventPanel& Instance();
  void Describe(Fields& f) override;

  // A new slide takes the place of the one that runs.
  void TweenInItem(Callback<> onComplete = {});
  void TweenOutItem(Callback<> onComplete = {});
  bool tweenedOut = true;

  // As if the player had pressed that event's button.
  void PressMovesCollector() const;
  const std::vector<Ref<SceneObject>>& Buttons() const { return buttonList; }

 private:
  void Slide(bool in, Callback<> onComplete);

  std::vector<Ref<SceneObject>> buttonList;
  RunningRoutine sliding;
  Routine<> Run(bool in, Callback<> onComplete);
};
