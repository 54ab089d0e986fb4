#include "economy/boosters/ItemCounter.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "spare/CurrentUser.h"

static const Registered<ItemCounter> registered;

void ItemCounter::Describe(Fields& f) { f("itemID", itemID); }

void ItemCounter::OnCreate() { CurrentUser::itemsChanged->Add(this, &ItemCounter::Refresh); }

void ItemCounter::RefreshAll() { (*CurrentUser::itemsChanged)(); }

void ItemCounter::Refresh() {
  CurrentUser* const user = CurrentUser::main();
  object->Get<Text>()->SetText(std::to_string(user ? user->Item(itemID) : 0));
}
