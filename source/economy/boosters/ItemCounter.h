#pragma once

#include "engine/Component.h"
#include "foundation/kit/ItemID.h"

// Shows how many of an item the kit's profile has, in the text on its object.
class ItemCounter final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnEnable() override { Refresh(); }

  // Everything that counts owned items draws itself anew; it listens to CurrentUser::itemsChanged.
  static void RefreshAll();

  ItemID itemID = ItemID::coin;

 private:
  void Refresh();
};
