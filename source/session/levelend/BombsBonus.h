#pragma once

#include <vector>

#include "engine/Callback.h"
#include "engine/Vector2.h"
#include "session/levelend/CompleteBonus.h"

class CollectionEffect;
class IChip;
class ISlotContent;
class Slot;
class Text;

// Each move left flies into the board as a bomb, and a coin jumps out where it lands. Then all bombs go
// off one by one.
class BombsBonus final : public CompleteBonus {
 public:
  void Describe(Fields& f) override;
  void OnDestroy() override;

  Routine<> Logic() override;
  bool IsComplete() override;

  int bombsCount = 8;  // in a wave, at most
  std::vector<Ref<IChip>> bombTypes;
  Ref<CollectionEffect> nodeEffect;  // the flying bomb
  int count = 0;                     // coins that arrived, over all waves

 private:
  std::vector<Ref<Slot>> ChooseSlots() const;
  void Send(Slot& slot);
  void Land(Slot& slot, IChip& bomb);

  Routine<> CollapseAllPowerups();
  static std::vector<ISlotContent*> FindPowerups();

  void SendCoin(const Slot& slot);
  Routine<> TweenGO(Ref<SceneObject> coin, Vector2 destination, Callback<> onArrived);

  Ref<Text> coinBonusText;
  std::vector<Ref<SceneObject>> coinParticles;
  int flying = 0;
  bool foundNothing = false;  // neither a free slot nor a bomb
};
