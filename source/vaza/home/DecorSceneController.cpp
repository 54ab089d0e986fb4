/*
 * Runs one visit of the home screen. OnCreate() counts the visit and settles the room;
 * OnFirstFrame() listens to dialogues, builds the room, lets the panels in and then reports that
 * the scene is loaded. When the bottom panel has arrived, what wants to come up by itself gets its
 * one chance. From then on OnFrame() compares the windows with those of the frame before to move
 * the panels out and back, while events of dialogues switch the interface and the marks on the
 * furniture.
 */
#include "vaza/home/DecorSceneController.h"

#include <utility>

#include "backend/bundles/AssetBundle.h"
#include "backend/bundles/StoredBundle.h"
#include "backend/cloud/BackendManager.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/GlobalPanelController.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorSceneController.h"
#include "freedecor/FreeDecorVisit.h"
#include "freedecor/contest/ContestRoom.h"
#include "services/WrapperClass.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/PanelController.h"
#include "shell/TooltipManager.h"
#include "shell/language/LocalizationTable.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorCollection.h"
#include "vaza/decoration/DecorController.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/HomeButtons.h"
#include "vaza/prestige/PrestigePanelController.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<DecorSceneController>;

// Starts at -1 because OnCreate() adds one: the first visit of a run reads 0.
RunState<int> DecorSceneController::decorSessionCount(-1);
RunState<int> DecorSceneController::LEVEL_COMPLETED_THIS_SESSION(1);
RunState<int> DecorSceneController::interstitialAdsShowedCount;
RunState<std::vector<Callback<>>> DecorSceneController::popUpActionList;
RunState<bool> DecorSceneController::hasShowedMaxLevelNotif;
RunState<bool> DecorSceneController::CAN_SHOW_WLUCKYDEAL2;

void DecorSceneController::Describe(Fields& f) {
  f("decorController", decorController)("decorShopManager", decorShopManager)("decorCollection", decorCollection);
  f("freeDecorSceneController", freeDecorSceneController)("visit", visit);
  f("uiCanvasRT", uiCanvasRT)("background", background);
  f("topPanel", topPanel)("leftPanel", leftPanel)("rightPanel", rightPanel)("bottomPanel", bottomPanel);
  f("decorCollectionPanel", decorCollectionPanel);
  f("coinsPanel", coinsPanel)("gemsPanel", gemsPanel)("seasonalCurrencyPanel", seasonalCurrencyPanel);
  f("prestigePanel", prestigePanel)("transformationPanel", transformationPanel);
  f("buttons", buttons)("playButton", playButton)("livesIcon", livesIcon);
  f("playButtonTutorialArrow", playButtonTutorialArrow);
  f("levelText", levelText);
  f.Operation<&DecorSceneController::OnButtonClicked>("OnButtonClicked", this);
}

DecorSceneController* DecorSceneController::Find() {
  const std::vector<DecorSceneController*> found = World::FindAll<DecorSceneController>();
  return found.empty() ? nullptr : found.front();
}

// --- A visit, from its start to its end

void DecorSceneController::OnCreate() {
  ++*decorSessionCount;
  ChooseRoom();
}

void DecorSceneController::OnFirstFrame() {
  // Added before "scene_loaded" is raised below, or the first line of a dialogue begun by it would
  // pass unheard.
  Dialogues().DialogueShow.Add(this, &DecorSceneController::OnDialogueShow);
  Dialogues().DialogueEnded.Add(this, &DecorSceneController::OnDialogueEnded);
  Dialogues().DialogueActionEvent.Add(this, &DecorSceneController::OnDialogueActionTriggered);
  LocalizationTable::Instance()->changed.Add(this, &DecorSceneController::UpdateView);
  Coins().SetPanel(coinsPanel, true, true);
  Gems().SetPanel(gemsPanel, true, true);
  ShowRoom();
  Feature::Tell(&Feature::Moments::onHomeVisit);
  StartRoutine(TellOnceOnline());
  CheckUIRequirement();
  uiCanvasRT->SetActive(IsRoomOpen());  // not before the story has begun
  TweenInAllPanel();
  UpdateView();
  // On a timer too, besides the refresh after a window closes, so changes that no window causes
  // are seen.
  Repeat(this, 1, 1, [this] { buttons->Refresh(); }).RealTime();
  // Comes after the room, the panels and the counters, since a dialogue that goes on by it may
  // point at them.
  Dialogues().DialogueEvent("scene_loaded");
  StartRoutine(WelcomeNewDay());
}

// Without what it needs, a later room isn't home any more, but the first one. That is settled before the counters read
// in which room they are.
void DecorSceneController::ChooseRoom() {
  ContestRoom::LeaveWhenOver();
  Season().LeaveRoomWhenOver();
  // A reference into the player's record, read after both calls above, which may have led out of a
  // room. Setting it to 0 below changes the record itself.
  int& room = SaveManager::publicData().currentRoom;
  // OpenPictures() also fills the atlas, so it isn't a mere question. A free room is left out: its
  // number isn't checked here.
  if (SaveManager::privateData().isFreeDecorRoom || OpenPictures(room)) return;
  room = 0;
  SaveManager::SaveGame();
}

// Those of later rooms were downloaded, like the tables of their furniture.
bool DecorSceneController::OpenPictures(int room) {
  if (room < ClientRoomData::DEFAULT_DECOR_ROOM_COUNT) return true;
  if (DecorData::Instance().Rows(room).empty()) return false;
  const std::string number = std::to_string(room);
  const AssetBundle* package = StoredBundle{"decor_" + number, "decor_hash_" + number}.OpenKept();
  if (!package) return false;
  // The atlas holds pointers to sprites of the package, which must stay alive as long as they are
  // used. Of two with the same name the first is kept.
  for (const Sprite* sprite : package->sprites) decorSceneAtlas.emplace(sprite->name, sprite);
  return true;
}

void DecorSceneController::ShowRoom() {
  if (SaveManager::privateData().isFreeDecorRoom) return freeDecorSceneController->ShowRoom();
  decorShopManager->Init();
  decorController->InitDecors(this);
  decorCollection->Init();
}

// Waits for both the connection and the login, apart from the rest of the visit, which goes on
// offline.
Routine<> DecorSceneController::TellOnceOnline() {
  co_await Until([] { return *BackendManager::IsOnline && BackendManager::IsAuthLoggedIn(); });
  Feature::Tell(&Feature::Moments::onHomeOnline);
}

void DecorSceneController::OnFrame() {
  const Core& core = *Core::Instance();
  // Before the check for blocked input, so that the panels react to windows even while nothing can
  // be pressed.
  MakeRoomForWindows();
  if (core.BlockInput() || core.isLoadingScene) return;
  // The sketch goes by itself.
  if (isAnimatingSketch && !Windows().CurrentActiveWindow()) return void(Input::ClaimEscape());
  // Escape is claimed last, after the conditions: otherwise it would be taken from others while
  // there is nothing here to go back from.
  if ((observing || decorShopManager->decorShopPanel->IsActiveInTree()) && Input::ClaimEscape())
    decorShopManager->OnButtonClick("back");
}

// --- The panels around the room

void DecorSceneController::TweenInAllPanel() {
  // While a piece of a free room is selected the panels stay out, and OnPanelsIn() isn't reached.
  if (freeDecorSceneController->DecorItemSelected()) return;
  isUIAnimatingIn = true;
  topPanel->TweenIn();
  leftPanel->TweenIn();
  rightPanel->TweenIn();
  // One panel carries the callback for all four, so OnPanelsIn() runs once per way in.
  bottomPanel->TweenIn({this, &DecorSceneController::OnPanelsIn});
}

void DecorSceneController::OnPanelsIn() {
  isUIAnimatingIn = false;
  // The panels come in again after windows that clear the home, but the check for what comes up
  // belongs to the visit, not to each return.
  if (alreadyCheckForPopUp) return;
  alreadyCheckForPopUp = true;
  popUp = StartRoutine(CheckForPopUp());
}

void DecorSceneController::TweenOutAllPanel(Callback<> onComplete) {
  // Cleared here as well, because the panels may be sent out before their way in has ended.
  isUIAnimatingIn = false;
  Tooltips().HideTooltipImmediately();  // it points at a button
  bottomPanel->TweenOut();
  leftPanel->TweenOut();
  rightPanel->TweenOut();
  topPanel->TweenOut(std::move(onComplete));
}

void DecorSceneController::TweenInAllUI() {
  TweenInAllPanel();
  decorShopManager->ShowDecorBubbleAndLine();
}

// All comes back unless the player leaves. While somebody speaks the furniture stays without its marks.
void DecorSceneController::MakeRoomForWindows() {
  const Core& core = *Core::Instance();
  const bool hasWindow = Windows().CurrentActiveWindow();
  // True in the one frame in which the last window has gone: hadWindow still holds the state of
  // the frame before.
  if (std::exchange(hadWindow, hasWindow) && !hasWindow) buttons->Refresh();
  // isCleared makes this happen once per clearing. When such a window closes but another is open,
  // the panels wait until none is left.
  if (!isCleared && Windows().ClearsHome()) {
    isCleared = true;
    TweenOutAllUI();
  } else if (isCleared && !hasWindow) {
    isCleared = false;
    // The flag is already reset, but the player is leaving, so the panels stay out.
    if (isLoadingM3 || core.isLoadingScene) return;
    // Bubbles and outlines come back only together with the furniture shop; without it the panels
    // return alone.
    const bool showsRoom = decorShopManager->object->IsActiveInTree();
    showsRoom ? TweenInAllUI() : TweenInAllPanel();
  }
}

void DecorSceneController::TweenOutAllUI() {
  decorController->HideAllGlowingDecorLines();
  decorShopManager->HideDecorSelection(false, false);
  if (decorShopManager->object->IsActiveInTree()) {
    decorShopManager->HideDecorIconBubble(true);
    decorShopManager->backPanel->TweenOut();
    (ClientRoomData::Instance().isSeasonalRoom() ? decorShopManager->couponPanel : decorShopManager->coinPanel)
        ->TweenOut();
  }
  // It may have been closed all along; it is sent out only when it is in or on its way.
  if (decorCollectionPanel->IsIn() || decorCollectionPanel->IsTweening()) decorCollectionPanel->TweenOut();
  TweenOutAllPanel();
}

// --- What dialogues do with the screen

void DecorSceneController::OnDialogueShow(const DialogueDataRow& line) {
  // A talk takes the whole screen: interface and marks go. Lines of other modes leave both, except
  // that before the room is open the interface needs something highlighted.
  const bool isTalk = Utilities::ToLower(line.Mode) == "dialog";
  // Before the house is entered there is nothing to do but what a line marks.
  uiCanvasRT->SetActive(!isTalk && (IsRoomOpen() || !line.Highlight.empty()));
  ShowFurnitureMarks(!isTalk);
}

void DecorSceneController::OnDialogueEnded(int) {
  // On the way into a level the interface must not come back.
  if (isLoadingM3) return;
  uiCanvasRT->SetActive(true);
  CheckUIRequirement();
  // With a window open the marks stay hidden, as they would show around it.
  if (!Windows().CurrentActiveWindow()) ShowFurnitureMarks(true);
}

// Bubbles and outlines over what can be bought. They don't show beside the strip of looks.
void DecorSceneController::ShowFurnitureMarks(bool shown) {
  if (!shown) {
    decorShopManager->HideDecorIconBubble(true);
    decorController->HideAllGlowingDecorLines();
  } else if (!decorShopManager->decorShopPanel->IsActiveInTree()) {
    // Asked first so that bubbles already on the screen aren't shown a second time; the outlines
    // are requested either way.
    if (!decorShopManager->isBubbleShow) decorShopManager->ShowDecorIconBubble();
    decorController->ShowAllGlowingDecorLines();
  }
}

// Compares the action with those that the home knows and passes over the rest without a word,
// since the event goes to all listeners.
void DecorSceneController::OnDialogueActionTriggered(std::string action) {
  if (action == "show_transformation") {
    *CAN_SHOW_WLUCKYDEAL2 = true;
    StartRoutine(ShowTransformation());
  }
  if (action == "tween_in_ui") {
    // The interface may still be off from the start of the visit or from a talk; it has to be
    // active before its panels are seen coming in.
    uiCanvasRT->SetActive(true);
    TweenInAllPanel();
  }
  if (action == "confetti") StartRoutine(ShowConfetti());
  if (action == "valentine_special_ending") StartRoutine(ShowSpecialEnding(Sprite::Find("valentine")));
  if (action == "bought_living_room_sofa") NoteOnboardingDone();
}

void DecorSceneController::NoteOnboardingDone() {
  // A repeated action would otherwise add the mark again, overwrite the date and log the event
  // twice.
  if (Core::Instance()->AlreadyCompleteOnboarding()) return;
  Log::Debug("[DecorSceneController] Track Complete Onboarding");
  PrivateData& player = SaveManager::privateData();
  player.onboardingCheck.push_back(Constants::COMPLETE_ONBOARDING);
  player.completeOnboardingDate = outside->now();
  // Saved before the event is logged, so the record already holds the mark when it goes out.
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Complete Onboarding");
}
