#pragma once

#include <string>
#include <string_view>

#include "board/ContentAnimator.h"

class ILevelGoal;
class Text;

// A goal on the screen: an icon with what is left, or a tick. Some blockers tell how many of their
// kind are left; a counter listens to them when its name holds the name of that kind.
class TargetCounter : public Component, public IAnimated {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  std::vector<std::string> GetAnimationNames() const override { return {"Complete", "Welcome", "Missing"}; }

  void ShowValue(std::string_view text);
  void ShowValue(int value);
  // Only while a level is played.
  void Complete();
  // The number, or complete without any.
  void ShowLeft(int number);
  // Something has arrived: it bounces, with a note that rises from one to the next.
  void Welcome();
  // Draws the eye to what is still asked for.
  void ShowMissing();
  void SetGoal(ILevelGoal* goal);

  void UpdateMultiplyCounter(int number) { ShowValue(number); }
  void UpdateDestroyLayerCounter(int number, std::string kind);

  Ref<Text> counter;
  Ref<SceneObject> nodeTarget;  // icons fly there
  Ref<ILevelGoal> mode;
  bool complete = false;
  int left = 0;   // as it shows
  int asked = 0;  // the most that it ever showed

 private:
  Ref<ContentAnimator> animator;
  int note = 0;
  double lastArrival = 0;
};
