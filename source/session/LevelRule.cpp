#include "session/LevelRule.h"

#include "board/SlotRenderer.h"
#include "engine/Fields.h"
#include "session/BoosterAssistant.h"

void LevelRule::Describe(Fields& f) { f("scoreBonus", scoreBonus)("soundTrack", soundTrack); }

void LevelRule::Initialize() { sound = object->Get<ContentSound>(); }

Routine<> LevelRule::SessionModes(PlayingMode) { co_return; }

PlayingMode LevelRule::GetMode() const {
  if (mode == PlayingMode::Booster && BoosterAssistant::main && BoosterAssistant::main->boosterMode)
    return *BoosterAssistant::main->boosterMode;
  return mode;
}
