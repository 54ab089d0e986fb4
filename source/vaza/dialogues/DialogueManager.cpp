/*
 * Runs one dialogue at a time, from its choice to its end. CheckForAvailableTutorial or
 * ShowDialogueIfMetRequirement picks it, and ShowDialogue records its id and line counter, from
 * which the other steps find the current line and the next. ShowLine hands the line to the talk,
 * the chat or the lesson; taps, triggers and actions then lead to the next line, to a pause or to
 * the end. PlayEnd closes the views, notes the dialogue as shown and looks for another, and
 * endInProgress keeps taps and triggers out while it closes.
 */
#include "vaza/dialogues/DialogueManager.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <typeinfo>

#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "foundation/DataTexts.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueChat.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueLesson.h"
#include "vaza/dialogues/DialogueMarks.h"
#include "vaza/dialogues/DialogueTalk.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<DialogueManager>;

DialogueManager& Dialogues() { return *Core::Instance()->dialogueManager; }

void DialogueManager::Describe(Fields& f) {
  f("talk", talk)("chat", chat)("lesson", lesson)("marks", marks);
  f("tapCatcher", tapCatcher)("skipButton", skipButton)("skipQuestion", skipQuestion);
  f.Operation<&DialogueManager::OnButtonClick>("OnButtonClick", this);
}

void DialogueManager::OnCreate() {
  DialogueEvent.Add(this, &DialogueManager::OnDialogueEvent);
  // Marks belong to objects of the scene, so they must not outlast it.
  Scenes::unloading.Add(this, &DialogueManager::HideArrow);
}

namespace {

bool WantsNoLessons() { return SaveManager::playerData().skipTutorial; }

const DialogueEventDataRow* Find(int dialogue) { return DialogueEventData::Instance().Find(dialogue); }

// What has to hold once a feature asks for the dialogue.
std::vector<std::string> OwnRequirements(const DialogueEventDataRow& event) {
  // A copy, so that the table keeps its CHECK_FROM_CODE entry, with which
  // CheckForAvailableTutorial still tests.
  std::vector<std::string> requirements = event.Requirement;
  std::erase(requirements, "CHECK_FROM_CODE");
  return requirements;
}

// The dialogue must exist, as its row is read without a test.
void Report(const char* what, int dialogue, int counter = 0) {
  WrapperClass::LogEvent(what, {{"name", Find(dialogue)->Events}, {"step", std::to_string(counter)}}, false);
}

}  // namespace

const DialogueDataRow* DialogueManager::LineOf(int dialogue, int counter) const {
  const DialogueEventDataRow* event = Find(dialogue);
  if (!event || counter < 0 || event->DialogueStart + counter > event->DialogueEnd) return nullptr;
  return DialogueData::Instance().Line(event->DialogueStart + counter);
}

// --- The player's memory

bool DialogueManager::IsDialogueShown(int dialogue) const {
  // The record may be shorter than the table, and a dialogue beyond its end counts as not shown.
  const std::vector<bool>& shown = SaveManager::privateData().dialogueShowed;
  return dialogue >= 0 && dialogue < static_cast<int>(shown.size()) && shown[static_cast<std::size_t>(dialogue)];
}

// The first line decides for the whole dialogue: conversations cannot be skipped, and neither can
// a dialogue without lines.
bool DialogueManager::CanSkip(int dialogue) const {
  const DialogueDataRow* first = LineOf(dialogue, 0);
  return first && first->Mode != "Dialog";
}

void DialogueManager::SetDialogShowed(int dialogue, bool isSkipped) {
  std::vector<bool>& shown = SaveManager::privateData().dialogueShowed;
  // With 5 entries, dialogue 8 makes it 9, and those in between start as not shown.
  if (dialogue >= static_cast<int>(shown.size())) shown.resize(static_cast<std::size_t>(dialogue) + 1);
  shown[static_cast<std::size_t>(dialogue)] = true;
  SaveManager::SaveGame();
  BackendManager::UpdatePendingPlayerData();  // what changed while it ran
  if (isSkipped) return;
  Report("tutorial_complete", dialogue);
  if (dialogue == static_cast<int>(DialogueID::Game_Opening)) LoyaltyFunctions::TrackKVP("COMPLETED_LEVEL", "0");
}

// --- Beginning

bool DialogueManager::CheckForAvailableTutorial(bool force) {
  if (IsShowing()) return false;
  // Ids have to run from 0 without a gap, as the first missing one ends the search. When several
  // dialogues could begin, the lowest id wins.
  for (int id = 0; const DialogueEventDataRow* event = Find(id); ++id) {
    if (!force && IsDialogueShown(id)) continue;
    if (!Utilities::CheckRequirements(CurrentRoom(), event->Requirement)) continue;
    Begin(*event, force);
    // Begin may merely note the dialogue as seen, and then nothing is showing.
    return IsShowing();
  }
  return false;
}

// While another dialogue shows, the request is dropped and not kept for later.
void DialogueManager::ShowDialogueIfMetRequirement(DialogueID dialogue) {
  if (IsShowing()) return;
  const int id = static_cast<int>(dialogue);
  const DialogueEventDataRow* event = Find(id);
  if (!event) return Log::Info("No DialogueEvent found with id : " + std::to_string(id));
  if (IsDialogueShown(id) || !Utilities::CheckRequirements(CurrentRoom(), OwnRequirements(*event))) return;
  Begin(*event, false);
}

// Who wants no lessons has seen this one.
void DialogueManager::Begin(const DialogueEventDataRow& event, bool force) {
  // Conversations play even then, as CanSkip refuses them.
  if (WantsNoLessons() && CanSkip(event.Id)) return SetDialogShowed(event.Id, true);
  ShowDialogue(event.Id, 0, force);
  AudioManager::PlayEffect("window_appears");
}

// Gives the room whose decoration the dialogue still waits for, or -1 if it is held up by
// something else or will not begin at all. A missing force_decor:Attic looks up the index of
// Attic.
int DialogueManager::CheckForForceDecorRoom(int dialogue) const {
  const DialogueEventDataRow* event = Find(dialogue);
  if (!event || IsShowing() || IsDialogueShown(dialogue) || (WantsNoLessons() && CanSkip(dialogue))) return -1;
  const auto missing = Utilities::GetNotPassedRequirement(OwnRequirements(*event), CurrentRoom());
  if (!missing || !missing->starts_with("force_decor:")) return -1;
  return ClientRoomData::Instance().IndexOf(missing->substr(missing->find(':') + 1));
}

// --- A line

void DialogueManager::ShowDialogue(int dialogue, int counter, bool force) {
  const DialogueDataRow* line = LineOf(dialogue, counter);
  // A missing line leaves everything as it is. Later lines are shown with force, so that a
  // dialogue replayed by force does not stop after its first.
  if (!line || (IsDialogueShown(dialogue) && !force)) return;
  // Set before ShowLine, which reads both through TapGoesOn and CanSkip.
  currentDialogueId = dialogue;
  currentDialogueCounter = counter;
  dialogueToSkip = -1;
  object->SetActive(true);
  if (counter == 0)
    Report("tutorial_start", dialogue);
  else if (CanSkip(dialogue))
    Report("tutorial_step", dialogue, counter);
  DialogueShow(*line);
  ShowLine(*line);
  if (!line->ShowAction.empty()) DialogueActionEvent(line->ShowAction);
}

void DialogueManager::ShowLine(const DialogueDataRow& line) {
  // PlayEnd lifts this again. Until then the objects that FreeMarkedObjects names are the
  // exception.
  Core::Instance()->SetBlockInput(true);
  // Over open windows, if they are what it speaks of.
  line.AboveWindow ? object->PutLast() : object->PutFirst();
  // Each line picks its view anew. Within a conversation, @<< in the text makes it a chat.
  const bool isTalk = line.Mode == "Dialog", isChat = isTalk && line.Text.find("@<<") != std::string::npos;
  talk->SetShown(isTalk && !isChat);
  chat->SetShown(isChat);
  lesson->object->SetActive(!isTalk);
  if (isChat)
    chat->Show(line);
  else if (isTalk)
    talk->Show(line);
  else
    lesson->Show(line);

  // This comes before TapGoesOn, which depends on whether the marked objects were found.
  FreeMarkedObjects(line);
  marks->Show(line);
  SetDialogueTapToNext(isTalk || TapGoesOn(line));
  if (!CanSkip(currentDialogueId)) return;
  skipSlide.Kill();  // it may still leave after the one before
  skipButton->SetActive(true);
  skipSlide = TweenAnchoredY(skipButton, -86, 0.2f).Id("global");
}

// What a line points at may come late.
void DialogueManager::OnFrame() {
  // Looks again in each frame until an object is found. HideDialogue clears isMarkMissing, so
  // there is a current line to read here.
  if (!isMarkMissing || endInProgress) return;
  const DialogueDataRow& line = *LineOf(currentDialogueId, currentDialogueCounter);
  FreeMarkedObjects(line);
  if (isMarkMissing) return;
  marks->Show(line);
  SetDialogueTapToNext(TapGoesOn(line));
}

void DialogueManager::FreeMarkedObjects(const DialogueDataRow& line) {
  Core& core = *Core::Instance();
  core.ClearUnblockableObjects();
  bool isFound = false;
  for (const std::string& path : line.ForceClickObject)
    for (SceneObject* target : GetSceneObjects(path)) {
      core.SetUnblockableObject(target);
      isFound = true;
    }
  // One object found for any of the paths is enough, and a line that names none never misses any.
  isMarkMissing = !isFound && !line.ForceClickObject.empty();
}

// Unless the line waits for something: a tap on what it marks, or a trigger.
bool DialogueManager::TapGoesOn(const DialogueDataRow& line) const {
  // The awaited tap cannot happen yet, so any tap leads on and the player is not stuck.
  if (isMarkMissing) return true;
  const DialogueDataRow* next = LineOf(currentDialogueId, currentDialogueCounter + 1);
  return line.ForceClickObject.empty() && line.HideTrigger.empty() && (!next || next->AppearTrigger.empty());
}

void DialogueManager::SetDialogueTapToNext(bool on) {
  tapCatcher->SetActive(on);
  lesson->SetGoesOn(on);
}

// --- Going on

void DialogueManager::NextDialogue() {
  const DialogueDataRow* next = LineOf(currentDialogueId, currentDialogueCounter + 1);
  if (!next) return EndDialogue();
  // HideDialogue raises the line's HideAction itself, also on the way through EndDialogue, so
  // below it is raised only when the next line follows at once. A missing mark overrides the wait,
  // as its trigger might never come.
  if (!next->AppearTrigger.empty() && !isMarkMissing) return HideDialogue();
  const std::string action = LineOf(currentDialogueId, currentDialogueCounter)->HideAction;
  if (!action.empty()) DialogueActionEvent(action);
  ShowDialogue(currentDialogueId, currentDialogueCounter + 1, true);
}

void DialogueManager::OnDialogueEvent(std::string trigger) {
  if (!IsShowing() || endInProgress) return;
  const DialogueDataRow* line = LineOf(currentDialogueId, currentDialogueCounter);
  const DialogueDataRow* next = LineOf(currentDialogueId, currentDialogueCounter + 1);
  // A hidden dialogue is still the current one, so this also brings it back: a next line that
  // waits for decor_bought appears when the shop raises that.
  if (next && next->AppearTrigger == trigger) ShowDialogue(currentDialogueId, currentDialogueCounter + 1, true);
  if (line->HideTrigger == trigger) next ? HideDialogue() : EndDialogue();
}

// Other actions are raised in order before the dialogue moves, and the last goto counts. Its
// number is a line of the whole table: with DialogueStart 40, goto:43 gives counter 3. As lines
// count from 1, 0 can mean that there was no goto.
void DialogueManager::ExecuteAction(const std::vector<std::string>& actions) {
  int target = 0;
  for (const std::string& action : actions)
    if (action.starts_with("goto:"))
      target = Utilities::ParseNumber(action.substr(5));
    else if (!action.empty())
      DialogueActionEvent(action);
  if (target == 0) return NextDialogue();
  ShowDialogue(currentDialogueId, target - Find(currentDialogueId)->DialogueStart, true);
}

// The dialogue stays, and waits for the trigger of its next line.
void DialogueManager::HideDialogue() {
  const std::string action = LineOf(currentDialogueId, currentDialogueCounter)->HideAction;
  talk->SetShown(false);
  chat->SetShown(false);
  lesson->object->SetActive(false);
  marks->Clear();
  // Otherwise OnFrame would keep looking and put the marks back while the dialogue waits.
  isMarkMissing = false;
  SetDialogueTapToNext(false);
  Core::Instance()->ClearUnblockableObjects();
  // Raised last, so that whatever answers it finds views and marks already gone.
  if (!action.empty()) DialogueActionEvent(action);
}

// --- The end

void DialogueManager::EndDialogue() {
  if (!IsShowing() || endInProgress) return;
  // Set before the routine starts, so a second call cannot end the dialogue twice.
  endInProgress = true;
  StartRoutine(PlayEnd());
}

Routine<> DialogueManager::PlayEnd() {
  // Read before HideDialogue switches both off, or neither would play its closing.
  const bool isTalk = talk->object->IsActive(), isChat = chat->object->IsActive();
  HideDialogue();
  skipSlide.Kill();
  skipSlide = TweenAnchoredY(skipButton, 75, 0.15f).Id("global").OnDone(this, [this] { skipButton->SetActive(false); });
  if (isTalk) co_await talk->Leave();
  if (isChat) co_await chat->Leave();
  co_await RealSeconds(0.15f);

  // Kept because the current id is reset before the dialogue is noted as shown.
  const int ended = currentDialogueId;
  DialogueEnded(ended);
  currentDialogueId = currentDialogueCounter = -1;
  talk->Clear();
  chat->Clear();
  SetDialogShowed(ended, false);
  Core::Instance()->SetBlockInput(false);
  // Must be cleared before another dialogue begins below, or its taps and triggers would be
  // ignored.
  endInProgress = false;
  // What the last line opened is looked at first. It would lie over what the next lesson marks.
  if (!Windows().CurrentActiveWindow() && CheckForAvailableTutorial(false)) co_return;
  object->SetActive(false);
  // Reached only if no other dialogue has begun. dialogueToSkip is set by SkipLessons, so an
  // opening played to its end does not load the scene here.
  if (dialogueToSkip == static_cast<int>(DialogueID::Game_Opening)) Core::Instance()->LoadScene(SceneID::DecorScene);
}

// --- Buttons

void DialogueManager::OnButtonClick(std::string_view name) {
  if (Core::Instance()->isLoadingScene || !IsShowing() || endInProgress) return;
  if (name == "skip") ShowSkipQuestion(true);
  if (name == "skip_cancel") ShowSkipQuestion(false);
  if (name == "skip_confirm") SkipLessons();
  // The question lies over the dialogue, which must not move on beneath it.
  if (name == "next" && !skipQuestion->IsActive()) NextDialogue();
}

void DialogueManager::ShowSkipQuestion(bool shown) {
  SceneObject* window = skipQuestion->Find("Window");
  if (shown) {
    object->PutLast();  // a lesson's gift may hang before it
    skipQuestion->SetActive(true);
    window->SetLocalScale({0.5f, 0});
  }
  // When closing, the question stays active until the tween is done, so next is held back for that
  // time too.
  TweenScale(window, shown ? 1.f : 0.f, 0.2f).Ease(Ease::OutSine).Id("global").OnDone(this, [this, shown] {
    skipQuestion->SetActive(shown);
  });
}

// All to come, too. The record is saved when the dialogue has ended.
void DialogueManager::SkipLessons() {
  ShowSkipQuestion(false);
  SaveManager::playerData().skipTutorial = true;
  // Set before EndDialogue, since PlayEnd compares it once the views have closed.
  dialogueToSkip = currentDialogueId;
  EndDialogue();
}

// --- Marks on the screen

bool DialogueManager::IsArrowShowing() const { return marks->HasArrow(); }
void DialogueManager::HideArrow() { marks->Clear(); }

namespace {

// "Play" or, for all objects with a component of that class, "t:Slot".
std::function<bool(const SceneObject&)> MatchOf(std::string_view name) {
  // The name is kept as a view, so its text must outlive the matcher.
  if (!name.starts_with("t:")) return [name](const SceneObject& object) { return object.name == name; };
  // Made only to learn its class and dropped on return; the type information outlives it. Classes
  // are compared exactly, so a derived one does not match, and an unknown name matches nothing.
  const std::unique_ptr<Component> specimen(Classes::Make(name.substr(2)));
  if (!specimen) return [](const SceneObject&) { return false; };
  const Component& component = *specimen;
  const std::type_info* kind = &typeid(component);
  return [kind](const SceneObject& object) {
    const auto& parts = object.Components();
    return std::any_of(parts.begin(), parts.end(), [kind](const Component* part) { return typeid(*part) == *kind; });
  };
}

}  // namespace

std::vector<SceneObject*> DialogueManager::GetSceneObjects(std::string_view path) {
  // Play/Icon finds every object named Play and then looks for Icon below each. Without a slash
  // the matching object itself is the target.
  const std::size_t slash = path.find('/');
  const auto matches = MatchOf(path.substr(0, slash));
  std::vector<SceneObject*> found;
  for (SceneObject* root : World::Roots())
    root->ForEachBelow(
        [&](const SceneObject& object) {
          // Hidden and doomed objects are passed over. The target is tested again, as it may be
          // switched off below an active parent.
          if (!object.IsActiveInTree() || object.IsDoomed() || !matches(object)) return;
          SceneObject* target =
              slash == std::string_view::npos ? const_cast<SceneObject*>(&object) : object.Find(path.substr(slash + 1));
          if (target && target->IsActiveInTree()) found.push_back(target);
        },
        false);
  return found;
}
