/*
 * Fills one help entry by its place in the level's slotContentList: the name found there picks a
 * row of GameHelperData, which gives the picture, the text key and a fallback text.
 */
#include "session/view/GameHelperItem.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "session/FieldAssistant.h"
#include "session/view/GameHelperData.h"
#include "shell/language/RightToLeft.h"

template struct Registered<GameHelperItem>;

void GameHelperItem::Describe(Fields& f) { f("helperImage", helperImage)("helperText", helperText); }

void GameHelperItem::ScrollCellIndex(int index) {
  // The index has to lie inside the list, as at() throws otherwise; GameHelperList counts this
  // same list.
  const std::string& name = FieldAssistant::main->slotContentList.at(static_cast<std::size_t>(index));
  Log::Debug("Slot content name " + name);
  const GameHelperDataRow* row = GameHelperData::Find(name);
  // A content without a row leaves picture and text as they were copied.
  if (!row) return;
  helperImage->sprite = Sprite::Find(row->_Sprite);
  helperText->SetText(outside->translate(std::string(row->_Key), std::string(row->_Description)));
  Utilities::CheckArabicMultiline(helperText);
  Log::Debug("helperText: " + helperText->text);
}
