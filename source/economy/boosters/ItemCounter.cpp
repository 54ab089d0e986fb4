/*
 * Shows the number of one item on its object's Text, and redraws it whenever itemsChanged is
 * raised.
 */
#include "economy/boosters/ItemCounter.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/kit/KitProfile.h"

template struct Registered<ItemCounter>;

RunState<Event<>> ItemCounter::itemsChanged;

void ItemCounter::Describe(Fields& f) { f("itemID", itemID); }

void ItemCounter::OnCreate() { itemsChanged->Add(this, &ItemCounter::Refresh); }

// The object needs a Text beside this component.
void ItemCounter::Refresh() { object->Get<Text>()->SetText(std::to_string(kitProfile.item(itemID))); }
