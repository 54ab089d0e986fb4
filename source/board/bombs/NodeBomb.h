#pragma once

#include <vector>

#include "board/IChip.h"

class StrikeEffect;

// Strikes all chips of one colour. Mixed with another bomb, it turns them into such bombs first.
class NodeBomb : public IChip, public IBomb, public IMixable {
 public:
  void Describe(Fields& f) override;

  void Explode() override;
  Routine<> Destroying() override;
  int DestroyReward() const override { return 5; }
  int GetMixingLogicPriority() const override { return mixingPriority; }
  // Goes on after the bomb itself has gone, so something that stays has to host it.
  Routine<> Mixing(Ref<IChip> secondChip) override;
  virtual std::vector<Slot*> GetTargets(IChip* secondChip);

  int mixingPriority = 0;
  Ref<StrikeEffect> rocketEffect;  // template
  ItemColor targetColor = ItemColor::Unknown;

 private:
  // Its own colour, that of what it's mixed with, or any.
  ItemColor ColorWith(IChip* secondChip);
  // What the struck chips turn into before they are hit: the other bomb, or nothing.
  static Ref<IChip> TemplateOf(IChip* secondChip);
  Routine<> EmitBomb(Ref<Slot> at, Ref<IChip> bombTemplate);
  void TurnIntoBomb(Slot& at, IChip& bombTemplate);
  static void HitTarget(Slot& target, bool withBombs);
};
