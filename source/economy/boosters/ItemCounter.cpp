#include "economy/boosters/ItemCounter.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<ItemCounter>;

RunState<Event<>> ItemCounter::itemsChanged;

void ItemCounter::Describe(Fields& f) { f("itemID", itemID); }

void ItemCounter::OnCreate() { itemsChanged->Add(this, &ItemCounter::Refresh); }
