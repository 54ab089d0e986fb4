/*
 * Looks up dialogues by Id in the loaded table and its extension, and tells whether a room has its
 * story.
 */
#include "vaza/dialogues/DialogueEventData.h"

#include "engine/Fields.h"
#include "engine/RunState.h"
#include "foundation/DataTable.h"
#include "vaza/rooms/ClientRoomData.h"

void DialogueEventDataRow::Describe(Fields& f) {
  f("_Id", Id)("_Events", Events)("_Requirement", Requirement);
  f("_DialogueStart", DialogueStart)("_DialogueEnd", DialogueEnd);
}

DialogueEventData& DialogueEventData::Instance() { return OneARun<DialogueEventData>(); }
void DialogueEventData::Init() { DataTable::Load("DecorScene/data/dialogue_event_data", Rows); }

std::vector<DialogueEventDataRow> DialogueEventData::AllRows() const {
  std::vector<DialogueEventDataRow> all = Rows;
  all.insert(all.end(), ExtensionRows.begin(), ExtensionRows.end());
  return all;
}

// Compares the Id and not the position. If both tables hold the same Id, the one in Rows wins.
const DialogueEventDataRow* DialogueEventData::Find(int id) const {
  for (const auto* rows : {&Rows, &ExtensionRows})
    for (const DialogueEventDataRow& row : *rows)
      if (row.Id == id) return &row;
  return nullptr;
}

bool DialogueEventData::IsTold(int room) const {
  // Room 3 is looked up as room_3. Rooms below the default count are told whatever the map says,
  // and an entry that is false counts like none.
  const auto story = AvailableDialogueRoom.find("room_" + std::to_string(room));
  return room < ClientRoomData::DEFAULT_DECOR_ROOM_COUNT || (story != AvailableDialogueRoom.end() && story->second);
}
