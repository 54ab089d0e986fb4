#pragma once

#include "foundation/kit/ComponentAssistant.h"

class Text;

// The counter on the screen of a won level: the new coins fly to it and it counts up. They are the
// player's already; whoever goes on at once sees the others come at home.
class EarnedCoins final : public ComponentAssistant<EarnedCoins> {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  Ref<SceneObject> from;  // where they fly off
  Ref<SceneObject> coin;  // copied for each
  Ref<Text> text;

 private:
  void Show(double balance);
  Routine<> Fly(float delay);
  void Send(double balanceThen);

  double shown = 0;
};
