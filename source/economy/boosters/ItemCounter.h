#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/RunState.h"
#include "foundation/kit/ItemID.h"

// Shows how many of an item the kit's profile has, in the text on its object.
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
  void Refresh();  // in spare/ShownProfile.cpp
};
