// How a level begins: its board is made and shown, then its goals.

#include "session/rules/LevelRule.h"

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "engine/Log.h"
#include "engine/SortingGroup.h"
#include "events/quests/QuestManagerV2.h"
#include "session/FieldAssistant.h"
#include "session/FieldEvents.h"
#include "session/ProfileAssistant.h"
#include "session/SessionAssistant.h"
#include "session/boosters/FieldBoosters.h"
#include "session/rules/ControlAssistant.h"
#include "session/view/GameCamera.h"
#include "session/view/GoalPreview.h"
#include "session/view/TargetPanel.h"
#include "shell/CPanel.h"
#include "shell/Core.h"
#include "shell/UIAssistant.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"

// Starts the two routines a level lives in: one that makes, shows and plays the board, and one
// that passes the player's finger to this rule. The session deals again if there is no move, sets
// off tutorial and quests, and only then steps currentSessionPipeline once a frame. Each mode that
// the pipeline yields replaces it, and the level is over when it ends without yielding one. The
// tutorial works by events instead: a dialogue's actions come back to the rule and are matched
// against a small table.
void LevelRule::Run() {
  const LevelData& levels = *LevelData::Instance();
  givesCoins = levels.IsNormal() && !levels.HasPassedNormalLeveling();
  StartRoutine(_Session());
  if (ControlAssistant::main) StartRoutine(ControlAssistant::main->ControlRoutine(this));
}

Routine<> LevelRule::_Session() {
  reactions = Reaction::GetReactions();
  try {
    co_await FieldAssistant::main->CreateField();
  } catch (const std::exception& error) {
    // With a ProfileAssistant the level is given up and the session ends before isPlaying is set
    // or a mode begins. Without one the error leaves the routine.
    if (!ProfileAssistant::main) throw;
    ProfileAssistant::main->GiveUpLevel(error.what());
    co_return;
  }
  // Comes before ShowLevel, so the new deal is done before the camera brings the board into the
  // picture.
  if (!IsThereAnyMoves()) {
    Log::Debug("[LevelRule] There is no any moves");
    Shuffle(true);
  }
  co_await ShowLevel();
  needToFilledChipList = GetNeedToFilledChips();
  // ShowLevel gives the board order 1 in this same layer, so 2 draws these containers over it.
  for (INeedToFilled* chip : needToFilledChipList) chip->SetCanvasSorting(SortingLayer::TopLayerCanvas, 2);
  StartTutorial();
  BeginQuests();
  if (FieldAssistant::main->boosters) co_await FieldAssistant::main->boosters->AddHeadStartBooster();

  // OnPause earns a win only while this is set, so a pause during the preparations above counts
  // nothing.
  SessionInfo::current->isPlaying = true;
  SessionInfo::current->Save(true);
  // ShowLevel has left mode at Gravity, so the board falls before the player's first move.
  BeginMode(mode);
  while (true) {
    // Looked at before Step, so a pipeline that has yielded is replaced and never resumed. If it
    // yields Gravity in one frame, BeginMode(Gravity) follows in the next, and the new pipeline
    // takes its first step in that same frame.
    if (const PlayingMode* next = currentSessionPipeline.Yielded<PlayingMode>()) BeginMode(*next);
    if (!currentSessionPipeline.Step()) break;
    co_await NextFrame();
  }

  SessionInfo::current->isPlaying = false;
  FieldAssistant::main->RemoveField();
  mode = PlayingMode::NA;
}

// The board comes into the picture, then the goals over it. Without a screen only the events come.
Routine<> LevelRule::ShowLevel() {
  const Ref<FieldAssistant> field = FieldAssistant::main.Get();
  const Ref<UIAssistant> pages = UIAssistant::main.Get();
  const Ref<GameCamera> camera = GameCamera::main.Get();
  if (pages) {
    if (const UIAssistant::Page* page = pages->GetDefaultPage()) pages->ShowPage(*page, true);
    pages->ShowPage("Field", true);  // the curtain still covers it
    // Its panel has just made new counters. They come after the preview.
    if (field->uiTargetPanel) field->uiTargetPanel->HideCounters(true);
    co_await Until(&CPanel::AtRest);
  }

  if (camera) camera->SetPosition(-5, 5);
  Project::onLevelCreate();
  mode = PlayingMode::Gravity;
  co_await NextFrame();
  SessionInfo::current->DeepIndexUpdate(true);
  Project::onLevelStart();
  co_await NextFrame();
  // By now the mode is set and both project events are out, so the session can go on without a
  // picture.
  if (!camera) co_return;

  camera->ShowField(20);
  co_await While([camera] { return camera->animate; });
  *SessionAssistant::fieldCreated = true;
  field->sortingGroup->sortingLayer = SortingLayer::TopLayerCanvas;
  field->sortingGroup->sortingOrder = 1;
  field->TweenOutSlots();
  if (pages) pages->LetPanelsComeIn();
  co_await Until([field] { return field->initialized; });

  if (const Ref<GoalPreview> preview = field->goalPreview) {  // it comes with the scene's first level only
    preview->SetInitialAnimation();
    co_await Seconds(0.5f);
    preview->ShowPreview();
    co_await While([preview] { return preview->IsShowing; });
    // Later levels of the scene find no preview and take the branch below, which brings in the
    // counters at once.
    preview->object->Destroy();
  } else if (field->uiTargetPanel) {
    field->uiTargetPanel->ShowCounters();
  }
  if (field->events) field->events->TryShowTooltip();  // the goals are read first
}

// The last level moves the quests on, and this one counts as lost until it's won.
void LevelRule::BeginQuests() {
  if (!LevelData::Instance()->IsNormal()) return;
  QuestManagerV2& quests = QuestManagerV2::Instance();
  quests.UpdateStep(QuestManagerV2::QuestType::VivuzuDedidu);
  quests.UpdateStep(QuestManagerV2::QuestType::DivevidUzaziruvu);
  quests.UpdateQuestStatus(2);
}

// --- Tutorials

namespace {

// These dialogues hand the player a first booster, which flies to its button at one of their lines.
struct BoosterTutorial {
  int dialogue;
  // Compared with the DialogueStart of the current dialogue to find the row.
  int firstLine;
  std::string_view action;
};
constexpr BoosterTutorial boosterTutorials[]{
    {10, 43, "tween_hammer"}, {11, 46, "tween_saw"}, {13, 50, "tween_scraper"}, {14, 53, "tween_shuffle"}};

}  // namespace

// Without a Core or a dialogue manager the trigger is dropped, so rules can raise it without
// asking first.
void LevelRule::RaiseDialogueEvent(std::string trigger) {
  const Core* core = Core::Instance();
  if (core && core->dialogueManager) core->dialogueManager->DialogueEvent(std::move(trigger));
}

void LevelRule::StartTutorial() {
  if (!LevelData::Instance()->IsNormal()) return;
  const Core* core = Core::Instance();
  const Ref<DialogueManager> dialogues = core ? core->dialogueManager : nullptr;
  if (!dialogues || !dialogues->CheckForAvailableTutorial(false) || !FieldAssistant::main->boosters) return;
  // Added for tutorials outside the table too; their actions match no row and do nothing.
  dialogues->DialogueActionEvent.Add(this, &LevelRule::OnDialogueActionTriggered);
  const int firstLine = DialogueEventData::Instance().Find(dialogues->currentDialogueId)->DialogueStart;
  for (const BoosterTutorial& tutorial : boosterTutorials)
    if (tutorial.firstLine == firstLine) FieldAssistant::main->boosters->TutorialBoosterCall(tutorial.dialogue);
}

// Needs no check of boosters, since StartTutorial subscribes only when they exist.
void LevelRule::OnDialogueActionTriggered(std::string action) {
  for (const BoosterTutorial& tutorial : boosterTutorials)
    if (tutorial.action == action) FieldAssistant::main->boosters->TweenBooster(tutorial.dialogue);
}
