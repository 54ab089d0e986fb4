#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/RunState.h"
#include "foundation/kit/ItemID.h"

// Tells whatever shows owned items that their number has changed. On an object it shows how many the board kit's own
// profile has (KitProfile.h); no screen of the game asks for that.
class ItemCounter final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnEnable() override { Refresh(); }

  // Whatever counts owned items listens to it and draws itself anew.
  static RunState<Event<>> itemsChanged;
  static void RefreshAll() { (*itemsChanged)(); }

  ItemID itemID = ItemID::coin;

 private:
  void Refresh();
};
