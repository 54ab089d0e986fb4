/*
 * Turns the level design of the current session into slots, contents and extensions, all below one
 * scene folder. CreateField runs first, in fixed passes: floor, slots, contents, then the settings
 * that contents and extensions read. TweenOutSlots makes the result grow into view and ends by
 * setting `initialized`. HideField only switches the folder off, while RemoveField destroys it.
 * The list of kinds for the help page is gathered on the way, as the slots are filled.
 */
#include "session/FieldAssistant.h"

#include <algorithm>

#include "board/BoardContents.h"
#include "board/GameStatus.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/SlotRenderer.h"
#include "board/levels/ILevelExtension.h"
#include "board/levels/LevelData.h"
#include "economy/boosters/WBuyBoosters.h"
#include "engine/BoxCollider.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/SortingGroup.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/DelayedAccess.h"
#include "foundation/kit/Utils.h"
#include "session/FieldEvents.h"
#include "session/boosters/BoosterPanel.h"
#include "session/boosters/FieldBoosters.h"
#include "session/levelend/CustomResult.h"
#include "session/rules/LevelRule.h"
#include "session/view/GameHelperData.h"
#include "session/view/GoalPreview.h"
#include "session/view/TargetPanel.h"

template struct Registered<FieldAssistant>;

void FieldAssistant::Describe(Fields& f) {
  f("boosters", boosters)("events", events)("boosterPanel", boosterPanel)("uiTargetPanel", uiTargetPanel);
  f("goalPreview", goalPreview)("levelText", levelText)("movesCounter", movesCounter)("helperButton", helperButton);
  f("goalContainer", goalContainer)("coinContainer", coinContainer)("levelCompleteAnimator", levelCompleteAnimator);
  f("starAnimation", starAnimation)("customResult", customResult)("resultStarText", resultStarText);
  f("earnedText", earnedText)("earnedCouponText", earnedCouponText)("completeInfoText", completeInfoText);
  f("quitBlackBG", quitBlackBG)("buttonsContainerRT", buttonsContainerRT)("wBuyBoosters", wBuyBoosters);
  f("watchAdsButton", watchAdsButton);
}

void FieldAssistant::OnFirstFrame() {
  if (resultStarText) resultStarText->SetText(outside->translate("awesome", "Awesome!"));
}

// Both conditions count: the session may be in Wait while head start boosters are still being
// placed. Without an assistant only the mode decides.
bool FieldAssistant::IsPlayersTurn() {
  return SessionInfo::IsIn(PlayingMode::Wait) && !(main && main->isAddingHeadStartBooster);
}

// --- The board

Routine<> FieldAssistant::CreateField() {
  DelayedAccess timeCheck(0.05f, false);
  // The same assistant may build several levels, so the flags and the help list start afresh.
  // `initialized` stays false until GrowSlots is through.
  initialized = isAddingHeadStartBooster = false;
  slotContentList.clear();
  MakeSceneFolder();
  if (levelText) levelText->SetText(LevelData::Instance()->Title(LevelData::Instance()->CurrentLevelType));
  MakeFloor();
  if (timeCheck.GetAccess()) co_await NextFrame();

  Slot* slotTemplate = Content::GetTemplate<Slot>();
  if (!slotTemplate) throw std::runtime_error("Slot prefab is missing");
  // MakeSlot enters the slots by position, so those of an earlier board have to go before the
  // first is added.
  Slot::all->Clear();
  // This shared pointer keeps the session alive while the routine pauses; the loops below walk
  // over its settings across those pauses.
  const std::shared_ptr<SessionInfo> session = SessionInfo::current.Share();
  for (const SlotSettings& settings : session->design.slots) {
    MakeSlot(settings, slotTemplate);
    if (timeCheck.GetAccess()) co_await NextFrame();
  }
  // Stands between the two loops on purpose: every slot of the design exists by now, and none has
  // its contents yet.
  Slot::InitializeAll();
  for (const SlotSettings& settings : session->design.slots) {
    FillSlot(settings);
    if (timeCheck.GetAccess()) co_await NextFrame();
  }
  // Known only after the filling, which collects the kinds. With nothing to explain, the button
  // stays hidden.
  if (helperButton) helperButton->SetActive(!slotContentList.empty());

  // A pass of its own after the filling, so that a content reading its setting finds the whole
  // board in place.
  for (ISlotContent* contentTemplate : Content::GetTemplateList<ISlotContent>())
    if (contentTemplate->As<INeedToBeSetup>()) SetUpContents(contentTemplate);
  SetUpExtensions();
  // The counters of the goals are refreshed last, when contents and extensions have been set up.
  for (ILevelGoal* goal : session->goals) goal->ForceUpdateCounters();
  if (events) events->SetUpWidgets();
}

// Floor and slots are hung below this folder, which is why hiding or destroying it takes the whole
// board along.
void FieldAssistant::MakeSceneFolder() {
  *BoardContents::sceneFolder = SceneObject::Make("SceneFolder");
  sortingGroup = (*BoardContents::sceneFolder)->Add<SortingGroup>();
}

void FieldAssistant::MakeFloor() {
  // A rule may have no slot renderer. Then no floor is made here, and GrowFloor checks for that.
  if (!SessionInfo::current->rule->slotRenderer) return;
  SlotRenderer* shape = Content::Emit(SessionInfo::current->rule->slotRenderer);
  floor = shape->object;
  floor->SetParent(*BoardContents::sceneFolder, SceneObject::Keeping::Local);
  Utils::Reset(floor);
  std::vector<int2> cells;
  for (const SlotSettings& settings : SessionInfo::current->design.slots) cells.push_back(settings.position);
  shape->Rebuild(std::move(cells));
}

// The half puts a slot in the middle of its cell: cell (2, 3) lies at 2.5 and 3.5 slot offsets and
// is named "Slot_2x3".
void FieldAssistant::MakeSlot(const SlotSettings& settings, Slot* slotTemplate) {
  Slot* slot = Content::Emit(slotTemplate);
  const auto [x, y] = settings.position;
  slot->object->name = "Slot_" + std::to_string(x) + "x" + std::to_string(y);
  slot->object->SetPosition(Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} *
                            Project::main->slot_offset);
  slot->object->SetParent(*BoardContents::sceneFolder);
  slot->position = settings.position;
  Slot::all->Add(settings.position, slot);
}

// Expects that MakeSlot has run for the same settings, as the slot found is used without a check.
// A content without a template puts nothing there, yet its name may still get into the help list.
void FieldAssistant::FillSlot(const SlotSettings& settings) {
  Slot* slot = Slot::HasSlot(settings.position);
  for (const SlotContent& setting : settings.content) {
    if (auto* contentTemplate = Content::GetTemplate<ISlotContent>(setting.name))
      Content::Emit(contentTemplate)->Setup(slot);
    AddHelp(setting);
  }
  // Looked at after the loop, because only the finished slot shows whether it has a chip, a block,
  // both or neither.
  if (slot->chip) slot->chip->SetSorting();
  if (slot->block) slot->block->SetSorting();
}

// On what lies there, and on what comes in from above.
void FieldAssistant::AddHelp(const SlotContent& setting) {
  // A parameter "probability_Stone" of 0.2 offers "Stone" to the help list; with 0 it can't come
  // in and is left out.
  constexpr std::string_view probability = "probability_";
  // A modifier isn't listed by its own name, but its parameters are searched all the same.
  if (setting.type != SlotContent::Type::Modifier) AddHelp(setting.name);
  for (const LevelParameter& parameter : setting.parameters)
    if (parameter.name.starts_with(probability) && parameter.Float > 0)
      AddHelp(parameter.name.substr(probability.size()));
}

// Keeps the order in which kinds are first met, lists each once, and drops names that the help
// data doesn't know.
void FieldAssistant::AddHelp(const std::string& name) {
  const bool isNew = std::find(slotContentList.begin(), slotContentList.end(), name) == slotContentList.end();
  if (isNew && GameHelperData::Find(name)) slotContentList.push_back(name);
}

// Each content reads its own setting.
void FieldAssistant::SetUpContents(ISlotContent* contentTemplate) {
  for (SlotSettings& settings : SessionInfo::current->design.slots) {
    // The template's object name is the key into the settings; a slot that doesn't have this
    // content is passed over.
    SlotContent* setting = settings.GetSlotContent(contentTemplate->object->name);
    if (!setting) continue;
    Slot* slot = Slot::HasSlot(settings.position);
    for (ISlotContent* content : slot->Content())
      if (content->EqualContent(contentTemplate)) content->As<INeedToBeSetup>()->OnSetupByContentInfo(slot, *setting);
  }
}

void FieldAssistant::SetUpExtensions() {
  for (LevelExtensionInfo& info : SessionInfo::current->design.extensions) {
    // An entry without an extension is skipped. The others get their info before Setup is called,
    // so Setup can rely on both.
    if (!info.extension) continue;
    ILevelExtension* extension = Content::Emit(info.extension);
    extension->info = info;
    extension->Setup(info);
  }
}

// Returns at once: floor and slots grow side by side, and whoever needs the finished board has to
// wait for `initialized`.
void FieldAssistant::TweenOutSlots() {
  GrowFloor();
  StartRoutine(GrowSlots());
}

// Out of the middle of what can be seen.
void FieldAssistant::GrowFloor() {
  if (!floor) return;
  const area& board = SessionInfo::current->activeArea;
  // For a board that begins at x 0 and is 8 cells wide, the middle is at 4 slot offsets.
  const Vector2 middle = Vector2{static_cast<float>(board.position.x) + static_cast<float>(board.width()) / 2,
                                 static_cast<float>(board.position.y) + static_cast<float>(board.height()) / 2} *
                         Project::main->slot_offset;
  // Scaling works around the floor's origin, so the shift makes up for it and the middle stays
  // put: at scale 0.5 the floor is moved by half of `middle`, at 1 by nothing. This also holds
  // while OutBack overshoots 1.
  TweenValue(floor, 0.5f, 1, 0.3f, [floor = floor, middle](float scale) {
    floor->SetLocalScale(scale);
    floor->SetLocalPosition(middle * (1 - scale));
  }).Ease(Ease::OutBack);
}

Routine<> FieldAssistant::GrowSlots() {
  const auto setColliders = [](bool on) {
    for (Slot* slot : *Slot::all)
      if (auto* collider = slot->object->Get<BoxCollider>()) collider->SetEnabled(on);
  };
  // The colliders are off during the growth, so that no slot can be hit by way of them before it
  // has its full size.
  setColliders(false);
  constexpr float delay = 0.05f, duration = 0.7f;
  for (Slot* slot : *Slot::all) {
    slot->object->SetLocalScale(0);
    // The column sets the delay: column 4 starts after 0.2 seconds. All slots are at scale 0 until
    // their turn comes.
    TweenScale(slot->object, 1, duration).Delay(static_cast<float>(slot->position.x) * delay).Ease(Ease::OutBounce);
  }
  // Lasts a little longer than the last column needs. With 9 columns from 0 to 8 the wait is 1.15
  // seconds, and the last tween ends after 1.1.
  co_await Seconds(static_cast<float>(SessionInfo::current->design.width()) * delay + duration);
  setColliders(true);
  // One more frame passes with the colliders on before the board counts as ready.
  co_await NextFrame();
  initialized = true;
}

void FieldAssistant::HideField() {
  if (*BoardContents::sceneFolder) (*BoardContents::sceneFolder)->SetActive(false);
}

// Live contents are ended first, while the folder with their slots still exists. Without a folder
// only that step is done.
void FieldAssistant::RemoveField() {
  ILiveContent::KillEverything();
  if (*BoardContents::sceneFolder) (*BoardContents::sceneFolder)->Destroy();
}
