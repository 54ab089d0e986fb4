#pragma once

#include "engine/Component.h"

// Shows on the level's screen how the level counts for tournaments, seasons and quests. None are
// held yet.
class FieldEvents final : public Component {
 public:
  // When the field was built, and when it has appeared.
  void SetUpWidgets() {}
  void TryShowTooltip() {}

  void PlayAddBonusPointAnimation(int /*total*/) {}
  // Played one after the other when a level was won; each ends by itself.
  void StartAnimateIAPChest(bool /*wasFull*/, int /*progressBefore*/) {}
  Routine<> AnimateDivevidUzaziruvu() { co_return; }
  Routine<> AnimateVivuzuDedidu(Ref<SceneObject> /*parent*/, bool /*won*/) { co_return; }
  bool showClaimCouponSeasonal = false;
};
