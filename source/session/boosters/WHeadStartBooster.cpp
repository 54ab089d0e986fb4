#include "session/boosters/WHeadStartBooster.h"

#include "board/levels/LevelData.h"
#include "developer/TestingController.h"
#include "developer/TestingManager.h"
#include "economy/offers/BoosterShopManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/EventPanel.h"
#include "events/movescollector/MovesCollector.h"
#include "events/quests/QuestWidget.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/AudioAdFunctions.h"
#include "services/WrapperClass.h"
#include "session/LevelTitle.h"
#include "session/boosters/BoosterPicker.h"
#include "session/levelend/GivingUp.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowController.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/LevelStar.h"

template struct Registered<WHeadStartBooster>;

void WHeadStartBooster::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("titleText", titleText)("messageText", messageText)("picker", picker)("audioAdButton", audioAdButton);
  f.Operation<&WHeadStartBooster::AudioAdClicked>("AudioAdClicked", this);
}

void WHeadStartBooster::OnFirstFrame() {
  EventPanel::Instance().TweenInItem();
  PlaceShop();
  if (TestingManager::TESTING_BUILD()) BeginTest();
  ShowTitle();
  picker->Begin();
  SetText(*messageText, picker->Invitation(outside->translate("who_comes_along", "Who comes along?")));
  ShowAudioAd();
}

void WHeadStartBooster::ShowTitle() { LevelTitle::Show(*titleText); }

// There is nothing behind it to go back to, unless a level was paused.
void WHeadStartBooster::BeginTest() {
  Templates::Make("Testing/TestingController", object);
  object->FindBelow("CloseButton")->SetActive(*TestingManager::pausing);
}

void WHeadStartBooster::PlaceShop() const {
  BoosterShop().TweenInBoosterShop(object->Parent(), object->SiblingIndex());
}

// --- Once it is open

// Unless the player was quicker: who has left it must not wait in the level for a lesson about its buttons.
void WHeadStartBooster::OnWindowOpen() {
  if (blockClick) return;
  ShowQuest();
  ShowLesson();
  ShowMovesCollector();
  PlaceShop();
}

// The jar or the rack of the day stands beside the window.
void WHeadStartBooster::ShowQuest() {
  const auto today = QuestManagerV2::Instance().CurrentQuestType();
  if (!today || quest || !LevelData::Instance()->IsNormal()) return;
  quest = QuestWidget::Make(*today, object->Parent());
  quest->Show(true);
}

// Each booster has a lesson, one at a time.
void WHeadStartBooster::ShowLesson() {
  using enum DialogueID;
  DialogueManager& dialogues = Dialogues();
  for (const DialogueID lesson : {DoubleDrill_Tutorial, DoubleBomb_Tutorial, DoubleBattery_Tutorial})
    if (!dialogues.IsDialogueShown(lesson)) return dialogues.ShowDialogueIfMetRequirement(lesson);
}

// The first time that the event can be played, its window opens by itself. Who is quicker plays, and sees it later, as
// does who has a lesson now.
void WHeadStartBooster::ShowMovesCollector() {
  bool& isNew = SaveManager::privateData().firstTimeUnlockMovesCollector;
  if (!isNew || !LevelData::Instance()->IsNormal() || !MovesCollector::Instance().CanPopUpWindow()) return;
  After(this, 0.25f, [this, &isNew] {
    if (blockClick || Input::IsDown() || Dialogues().IsShowing()) return;
    EventPanel::Instance().PressMovesCollector();
    isNew = false;
    SaveManager::SaveGame();
  }).RealTime();
}

// --- Its buttons

void WHeadStartBooster::OnButtonClick(std::string_view name) {
  const bool hasNothingBehind = TestingManager::TESTING_BUILD() && !*TestingManager::pausing;
  if (blockClick || (name == "close" && hasNothingBehind)) return;
  blockClick = true;
  Tooltips().HideTooltipImmediately();
  EventPanel::Instance().TweenOutItem();
  BoosterShop().TweenOutBoosterShop();
  if (name == "play") return Play();
  CloseWindow();
}

void WHeadStartBooster::Play() {
  picker->TakeAlong();
  Controller()->CloseWindow(true, true, [] {
    auto* home = DecorSceneController::Find();
    if (!home) return TestingController::PlayM3();
    // The weekend or a time of endless hearts may have ended since the window came.
    if (!GivingUp::GoHomeWithoutAnother()) home->PlayM3();
  });
}

void WHeadStartBooster::OnWindowClosed() {
  BoosterShop().TweenOutBoosterShop();  // new offers may have brought it back while this closed
  if (quest) quest->CloseThis();
  *TestingManager::pausing = false;
  Tooltips().HideTooltipImmediately();
}

// --- A film that only plays its sound

void WHeadStartBooster::ShowAudioAd() const {
  const bool isOffered = AudioAdFunctions::IsAdReady() && LevelStar::Instance().ShouldShowBonusAd();
  audioAdButton->object->SetActive(isOffered);
  if (isOffered) WrapperClass::LogEvent("Show AudioMob Button");
}

void WHeadStartBooster::AudioAdClicked() {
  audioAdButton->object->SetActive(false);
  AudioAdFunctions::RequestAndPlayAudioAd();
  WrapperClass::LogEvent("Play AudioMob");
  OnButtonClick("play");
}
