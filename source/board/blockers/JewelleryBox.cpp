/*
 * Allows the lid to close only when the match date has moved on since the last layer change:
 * changed at 5, it answers no while the date is 5 and yes at 6.
 */
#include "board/blockers/JewelleryBox.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Log.h"

template struct Registered<JewelleryBox>;
static const ReactionKind<JewelleryBoxReaction> jewelleryBoxKind;

void JewelleryBox::OnChangeLayer(int newLayer) {
  Log::Debug("Change " + slot->object->name);
  ClosingBlocker::OnChangeLayer(newLayer);
  changeLayerDate = SessionInfo::current->MatchDate();
}

bool JewelleryBox::IsTimeToClose() { return changeLayerDate != SessionInfo::current->MatchDate(); }
