#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/RunState.h"
#include "vaza/home/HomeButton.h"

class DecorCollection;
class DecorController;
class DecorShopManager;
class FreeDecorSceneController;
class FreeDecorVisit;
class GlobalPanelController;
class HomeButtons;
class Image;
class PanelController;
class PrestigePanelController;
class Text;
struct DialogueDataRow;
struct Sprite;

// Leads the home screen: the room, the four panels around it with their buttons and counters, and the
// way into a level. Each visit of the home has a new one. Its sources are named by topic.
class DecorSceneController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override;

  // The home screen's, or none in other scenes.
  static DecorSceneController* Find();

  // --- Of the run, not of the visit
  // Visits of the home screen, less one.
  static RunState<int> decorSessionCount;
  // Levels won, plus one.
  static RunState<int> LEVEL_COMPLETED_THIS_SESSION;
  // Ads over the whole screen.
  static RunState<int> interstitialAdsShowedCount;
  // What others want to show as soon as the player is at home and nothing else is open.
  static RunState<std::vector<Callback<>>> popUpActionList;
  static RunState<bool> hasShowedMaxLevelNotif;
  // A room was finished, for which there is an offer.
  static RunState<bool> CAN_SHOW_WLUCKYDEAL2;

  // --- The panels around the room
  void TweenInAllPanel();
  void TweenOutAllPanel(Callback<> onComplete = {});
  // With what hangs over the furniture. For a window that `clearsHome` they leave and come back by themselves.
  void TweenInAllUI();
  void TweenOutAllUI();
  bool isUIAnimatingIn = false;

  // --- Buttons
  // Acts as if that button had been pressed. Nothing while a window is open.
  void OnButtonClicked(std::string_view name);
  // A bubble that points at it.
  void ExplainButton(std::string_view name, std::string_view title, std::string_view text) const;
  // Starts the level that was chosen; it costs a life once the screen is covered.
  void PlayM3();
  // The hand that shows a newcomer the play button, once nothing else is on the screen.
  void CheckPlayButtonArrow();
  bool blockClick = false;
  bool isLoadingM3 = false;
  // Nothing covers the room (RoomAlone.h).
  bool observing = false;
  // Another player's room is shown.
  bool isVisitFreeDecor = false;

  // --- Counters and side buttons
  void UpdateView();
  void CheckUIRequirement();
  // What furniture of this room is paid with.
  double CurrencyGetValue() const;
  // A first piece of furniture gives a point of prestige, which flies to its counter.
  Routine<> AnimateEarnedPrestige(int category, Callback<> onComplete);
  // The last star won flies to its box.
  Routine<> ShowEarnedStar();

  // --- What comes up by itself
  void RemovePopUpCor();
  // It has come up in this visit, all of it.
  bool HasCompleteCheckPopup() const { return alreadyCheckForPopUp && !isCheckingPopUp; }
  bool alreadyCheckForPopUp = false;
  bool isCheckingPopUp = false;
  RunningRoutine popUp;

  // --- The finished room, told from the start; its sketch; the end of a story
  Routine<> ShowTransformation();
  Routine<> RollSketch();
  Routine<> ShowSpecialEnding(const Sprite* sprite);
  Routine<> ShowConfetti();
  bool transformInProgress = false;
  bool isAnimatingSketch = false;

  // --- The room
  Ref<DecorController> decorController;
  Ref<DecorShopManager> decorShopManager;
  Ref<FreeDecorSceneController> freeDecorSceneController;
  // Others' rooms: visit->Show({.userId = id, .playerName = name})
  Ref<FreeDecorVisit> visit;
  Ref<DecorCollection> decorCollection;
  // Its pictures by name.
  std::map<std::string, const Sprite*, std::less<>> decorSceneAtlas;

  // --- Objects of the scene
  Ref<SceneObject> uiCanvasRT;  // all of the home's interface
  Ref<PanelController> topPanel, leftPanel, rightPanel, bottomPanel;
  Ref<PanelController> decorCollectionPanel;
  Ref<GlobalPanelController> coinsPanel, gemsPanel, seasonalCurrencyPanel;
  Ref<PrestigePanelController> prestigePanel;
  Ref<HomeButtons> buttons;
  Ref<SceneObject> playButton, livesIcon;
  Ref<SceneObject> transformationPanel;

 private:
  // --- The visit
  void ChooseRoom();
  bool OpenPictures(int room);
  void ShowRoom();
  Routine<> TellOnceOnline();
  void OnPanelsIn();
  void MakeRoomForWindows();
  bool isCleared = false;
  bool hadWindow = false;
  // --- What dialogues do with the screen
  void OnDialogueShow(const DialogueDataRow& line);
  void OnDialogueEnded(int dialogue);
  void OnDialogueActionTriggered(std::string action);
  void ShowFurnitureMarks(bool shown);
  void NoteOnboardingDone();

  // --- Buttons
  void Press(const HomeButton::Looks& button) const;
  void Play();
  void ShowSketch();

  // --- What flies and points
  Routine<> ShowPlayButtonArrow();
  void SetBusy(bool isBusy);
  bool isShowingPlayBtnTutArrow = false;

  // --- Views
  bool IsRoomOpen() const;
  Routine<> TweenChangePlayButton();
  Ref<SceneObject> background;
  Ref<SceneObject> playButtonTutorialArrow;
  Ref<Text> levelText;

  // --- What comes up by itself
  Routine<> CheckForPopUp();
  Routine<> WelcomeNewDay();
};
