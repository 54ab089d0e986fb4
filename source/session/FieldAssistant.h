#pragma once

#include <string>
#include <vector>

#include "board/ItemColor.h"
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

// Builds the visible board and takes it down. Whatever comes onto the board during play comes
// through its Add. It also holds what the level's screen shows around the board.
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
  // All of the board lies below it.
  static inline RunState<Ref<SceneObject>> sceneFolder;
  Ref<SortingGroup> sortingGroup;

  // --- New contents. Without a colour it takes that of the content in whose place it comes.
  // Without a slot it comes to a random one that suits it; none when there is none. The old content
  // goes with `replaceIfExist`, and goals don't count that with `disableTarget`.
  static ISlotContent* Add(ISlotContent* contentTemplate, Slot* slot, ItemColor color = ItemColor::Unknown,
                           bool forcePositionInSlot = false, bool replaceIfExist = true, bool disableTarget = false);
  // The first template of a class.
  template <class T>
  static ISlotContent* Add(Slot* slot, ItemColor color = ItemColor::Unknown, bool forcePositionInSlot = false) {
    T* contentTemplate = Content::GetTemplate<T>();
    return contentTemplate ? Add(contentTemplate, slot, color, forcePositionInSlot) : nullptr;
  }
  static ISlotContent* CreateNewContent(ISlotContent* contentTemplate, Slot* slot, Vector2 positionOffset,
                                        ItemColor color, bool forcePositionInSlot);

  // Boosters are being placed; the player has to wait.
  bool isAddingHeadStartBooster = false;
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

  static void CountMadeBomb(const std::string& name);
  static Slot* ChooseSlot(ISlotContent* contentTemplate);

  Ref<SceneObject> floor;
};
