#pragma once

#include <map>
#include <vector>

#include "board/Direction.h"
#include "board/ItemColor.h"
#include "board/bombs/Booster.h"
#include "engine/Ref.h"
#include "engine/Routine.h"
#include "engine/SortingLayer.h"
#include "foundation/kit/Side.h"

class IChip;
class ILevelGoal;
class ISlotContent;
class LevelRule;
class Slot;
struct LevelDesign;
struct SlotContent;
struct SlotSettings;

// What contents of slots can do besides lying there. A class derives from each ability that it has,
// and others ask for it: if (auto* colored = content->As<IColored>()) ...

// --- Colour

struct IColored {
  ItemColor color = ItemColor::Unknown;
};
// May take several colours.
struct IMultiColored {
  bool canMultiColored = false;
};

// --- Being hit

struct IDestroyable {
  // Its own part of the destruction. Only bombs and containers are waited for: all others do what
  // has to outlive them in the first step.
  virtual Routine<> Destroying() = 0;
  virtual int DestroyReward() const = 0;
  virtual bool CanDestroy() const { return true; }
};
// Loses one layer with each hit and is destroyed with the last.
struct ILayered {
  virtual void OnChangeLayer(int newLayer) = 0;
  virtual int DestroyLayerReward() const { return 1; }
  int layer = 0;
};
// Announces each hit as if it couldn't be destroyed, while it collects them.
struct IHitCollectDestroyable {
  virtual bool CanCollect() const = 0;
};

// --- Bombs

struct IBomb : IDestroyable {
  // Sets it off where it lies.
  virtual void Explode() = 0;
};
// A bomb that has a blast of its own for being mixed with another. The higher priority runs.
struct IMixable {
  virtual int GetMixingLogicPriority() const = 0;
  virtual Routine<> Mixing(Ref<IChip> secondChip) = 0;
};
// A bomb with a second form, such as the rocket that flies the other way.
struct IRandomBomb {
  Ref<IChip> alternativeBomb;
};
struct IContainBooster {
  ::Booster Booster = ::Booster::Random;
};

// --- Its place

// Covers several slots and is the chip of each of them.
struct IMultiSlot {
  // The slots that it would cover from this one, or covers now. Places without a slot are none.
  virtual std::vector<Slot*> GetFilledSlot(Slot* anchor = nullptr) = 0;
  // How far it reaches from its first slot.
  virtual std::map<Side, int> GetFilledSide() = 0;
  virtual bool CanChangeLayer() const = 0;
  // One blast hits it once, not once for each of its slots.
  virtual bool CountAsASlot() const = 0;
};
struct IDirection {
  ::Direction Direction = ::Direction::Right;
};
struct IAntiGravity {};          // never falls, and no teleport takes it
struct IDropItem {};             // leaves the board through an exit below it
struct IUnited {};               // forms one piece with its like neighbours
struct IClickableBlock {};       // the chip below stays the one that the player taps
struct IPassableBlock {};        // chips fall through it
struct ISlotRendererBlocker {};  // drawn like a floor that hides the chip below

// --- Being made

// Reads its own setting after the field was built, or is told that it came during play.
struct INeedToBeSetup {
  virtual void OnSetupByContentInfo(Slot* slot, SlotContent& info) = 0;
  virtual void OnSetup(Slot*) {}
};
// What new slots hold: the first chip template of this kind refills the board.
struct IDefaultSlotContent {
  virtual bool CanBeSetInNewSlot(const LevelDesign& design, const SlotSettings& slot) const = 0;
};
// Comes with a probability that level files set for each generator.
struct IGeneratedWithProbability {};
// Comes from the generators that level files allow it, while its own condition holds.
struct IGeneratedWithCondition {
  virtual bool GenerationCondition() const = 0;
};
struct IGoalExclusive {
  virtual bool IsCompatibleWithGoal(const ILevelGoal* goal) const = 0;
};
struct ILevelRuleExclusive {
  virtual bool IsCompatibleWith(const LevelRule* rule) const = 0;
};

// --- Play

struct IMatchable {
  virtual bool CanMatch(ISlotContent* content) = 0;
};
struct IShuffled {};
struct INonClickable {};
// Changes after each move.
struct IGameMoveDependable {
  virtual Routine<> OnGameMovesChanged(int moves) = 0;
};
// Swallows contents that are being destroyed. Those with the lowest priority are served first, and
// among them the fullest.
struct INeedToFilled {
  virtual ~INeedToFilled() = default;
  virtual Routine<> Fill(Ref<ISlotContent> content) = 0;
  virtual bool CanFill(ISlotContent* content) = 0;
  virtual void SetCanvasSorting(SortingLayer layer, int order) = 0;
  int MaxFill = 0;
  int CurrentFill = 0;
  int Priority = 0;
};
