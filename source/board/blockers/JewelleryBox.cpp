#include "board/blockers/JewelleryBox.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Log.h"

static const Registered<JewelleryBox> registered;
static const ReactionKind<JewelleryBoxReaction> kind;

void JewelleryBox::OnChangeLayer(int newLayer) {
  Log::Debug("Change " + slot->object->name);
  ClosingBlocker::OnChangeLayer(newLayer);
  changeLayerDate = SessionInfo::current->MatchDate();
}

bool JewelleryBox::IsTimeToClose() { return changeLayerDate != SessionInfo::current->MatchDate(); }
