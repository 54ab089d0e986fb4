/*
 * Runs a booster from choosing to clean-up. Logic switches the control to click mode and polls
 * until OnClick has stored a usable slot or Cancel was called, then hands input back and awaits
 * the subclass's Work. These steps share the slot: Work may read it, and it is cleared afterwards.
 */
#include "session/boosters/TapBooster.h"

#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "engine/ClipPlayer.h"
#include "services/WrapperClass.h"
#include "session/boosters/BoosterAssistant.h"
#include "session/boosters/BoosterUI.h"
#include "session/rules/ControlAssistant.h"
#include "session/rules/LevelRule.h"
#include "vaza/dialogues/DialogueManager.h"

void TapBooster::Initialize() {
  IMultipleUseBooster::Initialize();
  slot = nullptr;
}

Routine<> TapBooster::Logic() {
  Report("_tapped");
  ShowTargets(true);
  const Ref<ControlAssistant> control = ControlAssistant::main.Get();
  control->currentMode = ControlAssistant::ControlMode::Click;
  control->onClick.Add(this, &TapBooster::OnClick);
  while (!canceled && !HasTarget()) co_await Seconds(0.1f);

  BoosterAssistant::main->logicIsPlaying = true;
  if (BoosterUI::main) BoosterUI::main->HideCancelSign();
  control->currentMode = ControlAssistant::ControlMode::Regular;
  // Must come before Work: with the handler gone, another tap can't replace the slot while Work is
  // suspended.
  control->onClick.Remove(this, &TapBooster::OnClick);
  ShowTargets(false);
  if (!canceled) co_await Work();
  // A cancelled booster passes here as well, so slot and boosterMode are cleared either way.
  slot = nullptr;
  BoosterAssistant::main->boosterMode.reset();
}

void TapBooster::OnClick(Slot* tapped) {
  slot = tapped;
  Dialogues().DialogueEvent("booster_used");
  Report("_used");
}

// A tap on a slot out of play leaves Logic waiting for the next one.
bool TapBooster::HasTarget() const { return slot && slot->isActiveSlot; }

void TapBooster::Report(std::string_view what) const {
  WrapperClass::LogEvent(std::string(ReportName()) + std::string(what));
}

TapBooster::Slots TapBooster::SlotsWhere(const std::function<bool(const Slot&)>& holds) {
  Slots found;
  for (Slot* one : *Slot::allActive)
    if (holds(*one)) found.emplace_back(one);
  return found;
}

void TapBooster::ShowTool(const Ref<ClipPlayer>& tool, Vector2 place) {
  tool->object->SetPosition(place);
  tool->object->SetActive(true);
}

Routine<> TapBooster::PutAway(Ref<ClipPlayer> tool) {
  ++SessionInfo::current->rule->matchDate;
  co_await While([tool] { return tool && tool->IsPlaying(); });
  tool->object->SetActive(false);
}
