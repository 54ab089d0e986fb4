#pragma once

#include "session/boosters/ISingleUseBooster.h"

class NodeEffect;

// Gives moves, which fly to their counter one by one. Players have none, so it has no template.
class ExtraMovesBooster final : public ISingleUseBooster {
 public:
  void Describe(Fields& f) override;
  Routine<> Logic() override;

  int movesCount = 5;
  Ref<NodeEffect> effect;

 private:
  void SendMove(const SceneObject* from, SceneObject* to);
  void AddMove();
  int pending = 0;
};
