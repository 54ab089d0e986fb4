#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Vector2.h"
#include "session/boosters/IMultipleUseBooster.h"

class ClipPlayer;
class Slot;

// Base of the boosters that work on the slot that the player taps next. A subclass says what happens
// then; choosing, cancelling and cleaning up are the same for all.
class TapBooster : public IMultipleUseBooster {
 public:
  void Initialize() override;
  Routine<> Logic() override;

 protected:
  // By what name reports know it.
  virtual std::string_view ReportName() const = 0;
  virtual void ShowTargets(bool /*shown*/) {}
  virtual Routine<> Work() = 0;

  using Slots = std::vector<Ref<Slot>>;
  // Those in play, in the board's order.
  static Slots SlotsWhere(const std::function<bool(const Slot&)>& holds);
  // Shows the tool, whose clip plays by itself.
  static void ShowTool(const Ref<ClipPlayer>& tool, Vector2 place);
  // To be awaited after the last hit: one match is over, and the tool goes when its clip has ended.
  static Routine<> PutAway(Ref<ClipPlayer> tool);

  Ref<Slot> slot;  // the tapped one

 private:
  void OnClick(Slot* tapped);
  bool HasTarget() const;
  void Report(std::string_view what) const;
};
