#pragma once

#include <vector>

#include "engine/Event.h"

class ISlotContent;
class Slot;

// What most blockers have in common: a match beside them does them harm. A kind derives from it
// besides IChip or IBlock and says only in what it differs; all else happens by itself. It hits its
// own slot, so that a block over it takes the hit.
//   class GiftBox final : public IChip, public IDestroyable, public DamagedBeside { ... };
class DamagedBeside {
 public:
  // Runs when the content is made.
  void Watch();

 protected:
  enum class HowOften { Always, OnceAMatch, OnceAMove };
  virtual ~DamagedBeside() = default;

  // Which of the matched contents beside it count: plain chips. Kinds that ask for a colour, or that
  // can be hit only at times, say so here.
  virtual bool IsDamagedBy(ISlotContent& matched) const;
  // However many chips a match takes beside it, what has layers loses one.
  virtual HowOften DamagedHowOften() const;
  // `cell` is the one beside the match, of those that it covers.
  virtual void OnMatchBeside(Slot& cell, ISlotContent& matched);
  // When it hears of a match: as the chips begin to go, or when they have left their slots.
  virtual Event<ISlotContent*>& HeardFrom() const;
  virtual void OnContentDestroyed(ISlotContent* content);

 private:
  std::vector<Slot*> Cells() const;
  bool IsDue() const;
  ISlotContent* self = nullptr;
};
