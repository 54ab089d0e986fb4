/*
 * Keeps the playing mode of a level, which starts in Wait with Run and ends in YouWin or YouLose;
 * Shuffle only reports whether there are moves.
 */
#include "session/LevelRule.h"

#include "board/SlotRenderer.h"
#include "engine/Fields.h"
#include "session/BoosterAssistant.h"

void LevelRule::Describe(Fields& f) { f("scoreBonus", scoreBonus)("soundTrack", soundTrack); }

void LevelRule::Initialize() { sound = object->Get<ContentSound>(); }

Routine<> LevelRule::SessionModes(PlayingMode) { co_return; }

// While a booster is in use, its own mode, if it has one, stands in for Booster.
PlayingMode LevelRule::GetMode() const {
  if (mode == PlayingMode::Booster && BoosterAssistant::main && BoosterAssistant::main->boosterMode)
    return *BoosterAssistant::main->boosterMode;
  return mode;
}

void LevelRule::SetMode(PlayingMode newMode, bool force) {
  // Without `force` only Wait gives way: after YouWin, a call of Fail changes nothing.
  if (force || GetMode() == PlayingMode::Wait) mode = newMode;
}

void LevelRule::Run() { mode = PlayingMode::Wait; }
void LevelRule::Complete() { SetMode(PlayingMode::YouWin, false); }
void LevelRule::Fail() { SetMode(PlayingMode::YouLose, false); }
bool LevelRule::Shuffle(bool) { return IsThereAnyMoves(); }
std::string LevelRule::GetGoalLeft() const { return {}; }
std::vector<Ref<INeedToFilled>> LevelRule::GetNeedToFilledChips() const { return {}; }
