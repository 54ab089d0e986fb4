#pragma once

#include <string>
#include <vector>

#include "board/levels/SlotSettings.h"
#include "foundation/kit/Content.h"

class BoosterPanel;
class Button;
class CanvasGroup;
class ClipPlayer;
class CustomResult;
class FieldBoosters;
class FieldEvents;
class GoalPreview;
class ISlotContent;
class Slot;
class SlotRenderer;
class SortingGroup;
class TargetPanel;
class Text;
class WBuyBoosters;

// Builds the visible board and takes it down. It also holds what the level's screen shows around the board.
class FieldAssistant final : public ComponentAssistant<FieldAssistant> {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  // --- The board. Building pauses for a frame now and then, so that the screen doesn't freeze.
  Routine<> CreateField();
  // Lets the slots grow, column by column; then `initialized` is set.
  void TweenOutSlots();
  void HideField();
  void RemoveField();
  bool initialized = false;
  Ref<SortingGroup> sortingGroup;

  // Boosters are being placed; the player has to wait.
  bool isAddingHeadStartBooster = false;
  // The board is at rest, and nothing is on its way to it.
  static bool IsPlayersTurn();
  // Kinds of contents in this level that the help page explains.
  std::vector<std::string> slotContentList;

  // --- Around the board
  Ref<FieldBoosters> boosters;
  Ref<FieldEvents> events;
  Ref<BoosterPanel> boosterPanel;
  Ref<WBuyBoosters> wBuyBoosters;  // on the page "Store"
  Ref<TargetPanel> uiTargetPanel;
  Ref<GoalPreview> goalPreview;
  Ref<Text> levelText;
  Ref<SceneObject> movesCounter;  // icons that bring moves fly there
  Ref<SceneObject> helperButton;
  Ref<CanvasGroup> goalContainer;
  Ref<CanvasGroup> coinContainer;

  // --- The end of a level
  Ref<ClipPlayer> levelCompleteAnimator;
  Ref<ClipPlayer> starAnimation;
  Ref<CustomResult> customResult;
  Ref<Text> resultStarText;
  Ref<Text> earnedText;
  Ref<Text> earnedCouponText;
  Ref<Text> completeInfoText;
  Ref<Button> quitBlackBG;
  Ref<SceneObject> buttonsContainerRT;
  Ref<Button> watchAdsButton;

 private:
  void MakeSceneFolder();
  void MakeFloor();
  void MakeSlot(const SlotSettings& settings, Slot* slotTemplate);
  void FillSlot(const SlotSettings& settings);
  void AddHelp(const SlotContent& setting);
  void AddHelp(const std::string& name);
  void SetUpContents(ISlotContent* contentTemplate);
  void SetUpExtensions();
  Routine<> GrowSlots();
  void GrowFloor();

  Ref<SceneObject> floor;
};
