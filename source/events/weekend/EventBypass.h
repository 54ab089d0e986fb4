#pragma once

#include "engine/RunState.h"

// The tokens of the weekend trail. Each try costs one, and a won level gives it back. Once the last one is gone, all
// come back together after some time. Their only count is the one in the player's record.
class EventBypass {
 public:
  static constexpr int MaxBypass = 5;
  static constexpr double ChargeCooldown = 150 * 60;  // seconds
  static constexpr int REFILL_COST = 50;              // gems

  static EventBypass& Instance() { return OneARun<EventBypass>(); }

  int CurrentBypass() const;
  void RechargeBypass(int count);
  // With the last one gone, the trail falls back if the level isn't won.
  void ReduceBypass(int count, bool shouldUpdateChargeTime);

  // Seconds until all are back, while there are none.
  double GetChargeTimeLeft() const;
  // Brings them back when it is time. Only at home: in a level the last one may still be won back.
  void UpdateView();

  // At home: gifts come here from now on, and those that waited for a weekend.
  void Begin();
};
