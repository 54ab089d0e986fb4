#include "session/view/GameHelperList.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rows.h"
#include "session/FieldAssistant.h"
#include "session/view/GameHelperItem.h"

static const Registered<GameHelperList> registered;

void GameHelperList::Describe(Fields& f) { f("entry", entry); }

void GameHelperList::OnEnable() {
  ClearRows(*entry->object);
  const int count = FieldAssistant::main ? static_cast<int>(FieldAssistant::main->slotContentList.size()) : 0;
  for (int i = 0; i < count; ++i) {
    SceneObject* made = CopyRow(*entry->object);
    made->SetActive(true);
    made->Get<GameHelperItem>()->ScrollCellIndex(i);
  }
}
