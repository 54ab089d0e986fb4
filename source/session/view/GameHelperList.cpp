/*
 * Rebuilds the help column each time it is enabled: old copies go, each slot content gets a copy
 * of the entry, and the heights follow from their number.
 */
#include "session/view/GameHelperList.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "session/FieldAssistant.h"
#include "session/view/GameHelperItem.h"

template struct Registered<GameHelperList>;

void GameHelperList::Describe(Fields& f) { f("entry", entry)("list", list); }

void GameHelperList::OnEnable() {
  ClearRows(*entry->object);
  const int count = FieldAssistant::main ? static_cast<int>(FieldAssistant::main->slotContentList.size()) : 0;
  for (int i = 0; i < count; ++i) {
    SceneObject* made = CopyRow(*entry->object);
    made->SetActive(true);
    made->Get<GameHelperItem>()->ScrollCellIndex(i);
  }
  constexpr int most = 3;
  constexpr float pitch = 182, edges = 200;
  // Room is kept for one to three entries: 2 give 364, 5 give 546 like 3 do, and the parent gets
  // 200 more.
  const float height = pitch * static_cast<float>(std::clamp(count, 1, most));
  list->Rect()->sizeDelta.y = height;
  list->Parent()->Rect()->sizeDelta.y = height + edges;
}
