#pragma once

#include "session/levelend/CompleteBonus.h"

class RocketEffect;
class Slot;

// Each move left is a rocket out of the sky that hits a cell and all around it.
class AirstrikeBonus final : public CompleteBonus {
 public:
  void Describe(Fields& f) override;

  Routine<> Logic() override;
  bool IsComplete() override;

  int bombsCount = 8;  // in a wave, at most
  Ref<RocketEffect> rocketEffect;

 private:
  RocketEffect* Launch(Slot& slot);
  static void Hit(Slot& slot);
};
