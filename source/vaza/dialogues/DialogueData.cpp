/*
 * Keeps the dialogue lines in two tables and numbers them as one run, Rows first and ExtensionRows
 * after them. Init fills only Rows. Line points into the tables themselves, so its result holds
 * only until they change, while AllRows gives a joined copy.
 */
#include "vaza/dialogues/DialogueData.h"

#include "engine/Fields.h"
#include "engine/RunState.h"
#include "foundation/DataTable.h"

void DialogueDataRow::Describe(Fields& f) {
  f("_Mode", Mode)("_Char_1", Char_1)("_Char_1_Exp", Char_1_Exp)("_CharName", CharName);
  f("_Text_Key", Text_Key)("_Text", Text)("_AppearTrigger", AppearTrigger)("_HideTrigger", HideTrigger);
  f("_ShowAction", ShowAction)("_HideAction", HideAction)("_Arrow", Arrow)("_ForceClickObject", ForceClickObject);
  f("_Highlight", Highlight)("_Position", Position)("_ArrowDirection", ArrowDirection)("_ArrowScale", ArrowScale);
  f("_AboveWindow", AboveWindow)("_FlipDisplay", FlipDisplay)("_FlipCharacter", FlipCharacter);
  f("_IsAsserted", IsAsserted);
}

DialogueData& DialogueData::Instance() { return OneARun<DialogueData>(); }
void DialogueData::Init() { DataTable::Load("DecorScene/data/dialogue_data", Rows); }

std::vector<DialogueDataRow> DialogueData::AllRows() const {
  std::vector<DialogueDataRow> all = Rows;
  all.insert(all.end(), ExtensionRows.begin(), ExtensionRows.end());
  return all;
}

const DialogueDataRow* DialogueData::Line(int number) const {
  const int later = number - static_cast<int>(Rows.size());
  if (number < 1 || later > static_cast<int>(ExtensionRows.size())) return nullptr;
  return later > 0 ? &ExtensionRows[static_cast<std::size_t>(later - 1)] : &Rows[static_cast<std::size_t>(number - 1)];
}
