/*
 * Rebuilds its rows whenever it is enabled, one for each kind in the field assistant's help list;
 * without an assistant it stays empty.
 */
#include "session/GameHelperList.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "session/FieldAssistant.h"
#include "session/GameHelperItem.h"

static const Registered<GameHelperList> registered;

void GameHelperList::Describe(Fields& f) { f("entry", entry); }

void GameHelperList::OnEnable() {
  entry->object->SetActive(false);
  // The hidden entry is a child as well and must survive, as each row is copied from it.
  for (SceneObject* old : object->Children())
    if (old != entry->object) old->Destroy();
  const int count = FieldAssistant::main ? static_cast<int>(FieldAssistant::main->slotContentList.size()) : 0;
  for (int i = 0; i < count; ++i) {
    SceneObject* made = entry->object->Copy(object);
    made->SetActive(true);
    made->Get<GameHelperItem>()->ScrollCellIndex(i);
  }
}
