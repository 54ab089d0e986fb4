#include "vaza/home/DecorSceneController.h"

#include "board/levels/LevelData.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/lives/LifeManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/TooltipManager.h"
#include "shell/language/LocalizationTable.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"

static const Registered<DecorSceneController> registered;

RunState<int> DecorSceneController::decorSessionCount(-1);
RunState<int> DecorSceneController::LEVEL_COMPLETED_THIS_SESSION(1);
RunState<int> DecorSceneController::interstitialAdsShowedCount;
RunState<std::vector<Callback<>>> DecorSceneController::popUpActionList;
RunState<bool> DecorSceneController::hasShowedMaxLevelNotif;
RunState<bool> DecorSceneController::CAN_SHOW_WLUCKYDEAL2;

void DecorSceneController::Describe(Fields& f) {
  f("levelText", levelText);
  f.Operation<&DecorSceneController::OnButtonClicked>("OnButtonClicked", this);
}

void DecorSceneController::OnCreate() { ++*decorSessionCount; }

DecorSceneController* DecorSceneController::Find() {
  const std::vector<DecorSceneController*> found = World::FindAll<DecorSceneController>();
  return found.empty() ? nullptr : found.front();
}

void DecorSceneController::OnFirstFrame() {
  LocalizationTable::Instance()->changed.Add(this, &DecorSceneController::ShowLevel);
  ShowLevel();
}

void DecorSceneController::ShowLevel() {
  levelText->SetText(LevelData::Instance()->Title(BuildConfig::LevelType::Normal));
}

void DecorSceneController::OnButtonClicked(std::string_view name) {
  Core& core = *Core::Instance();
  if (core.isLoadingScene || core.windowManager->CurrentActiveWindow()) return;
  core.tooltipManager->HideTooltipImmediately();
  if (name == "play") Play();
  if (name == "settings") core.windowManager->ShowWindow("AllScene/WSettings");
}

void DecorSceneController::Play() {
  Core::Instance()->dialogueManager->DialogueEvent("play_button_clicked");
  if (LifeManager::Instance().CanPlay()) PlayM3();
}

void DecorSceneController::PlayM3() {
  LifeManager::Instance().ReducesLives(1);
  Core::Instance()->LoadScene(SceneID::Match3Scene);
}

// --- The panels around the room

void DecorSceneController::TweenInAllPanel() {}
void DecorSceneController::TweenOutAllPanel(Callback<> onComplete) { onComplete(); }
void DecorSceneController::TweenInAllUI() {}
void DecorSceneController::TweenOutAllUI() {}

// --- Buttons and counters

void DecorSceneController::CheckPlayButtonArrow() {}
void DecorSceneController::UpdateView() {}
void DecorSceneController::CheckUIRequirement() {}
void DecorSceneController::CheckTaskUI() {}
void DecorSceneController::UpdateLoyaltyButton() {}
double DecorSceneController::CurrencyGetValue() const { return Core::Instance()->coinsManager->GetValue(); }
Routine<> DecorSceneController::AnimateEarnedPrestige(int, Callback<> onComplete) {
  onComplete();
  co_return;
}

void DecorSceneController::RemovePopUpCor() { popUp.Stop(); }
