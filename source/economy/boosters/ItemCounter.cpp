#include "economy/boosters/ItemCounter.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

static const Registered<ItemCounter> registered;

RunState<Event<>> ItemCounter::itemsChanged;

void ItemCounter::Describe(Fields& f) { f("itemID", itemID); }

void ItemCounter::OnCreate() { itemsChanged->Add(this, &ItemCounter::Refresh); }
