#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Tween.h"
#include "vaza/dialogues/DialogueID.h"

class DialogueChat;
class DialogueLesson;
class DialogueMarks;
class DialogueTalk;
struct DialogueDataRow;
struct DialogueEventDataRow;

// Tells the story and teaches the game, from the tables of dialogues. A dialogue begins when its
// requirements hold, or when a feature asks for it; its lines go on by taps or by triggers. While one
// runs, only what it marks can be pressed, and the player's record isn't saved: after a restart it
// begins again from its first line.
class DialogueManager final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFrame() override;

  // Anything may raise it with a trigger; dialogues go on by it.
  Event<std::string> DialogueEvent;
  // What lines ask of the screen.
  Event<std::string> DialogueActionEvent;

  // --- The dialogue that runs
  Event<const DialogueDataRow&> DialogueShow;  // before a line is shown
  Event<int> DialogueEnded;
  int currentDialogueId = -1;
  int currentDialogueCounter = -1;  // its line, from 0
  bool IsShowing() const { return currentDialogueId != -1; }
  bool IsDialogueShowing(DialogueID dialogue) const { return currentDialogueId == static_cast<int>(dialogue); }

  // --- The player's memory
  bool IsDialogueShown(int dialogue) const;
  bool IsDialogueShown(DialogueID dialogue) const { return IsDialogueShown(static_cast<int>(dialogue)); }
  // Lessons can be skipped, the story can't.
  bool CanSkip(int dialogue) const;

  // --- Beginning
  // The first that may begin now; with `force` also one that was shown. True when it started one.
  bool CheckForAvailableTutorial(bool force);
  // One that waits to be asked for.
  void ShowDialogueIfMetRequirement(DialogueID dialogue);
  // The room in which a dialogue waits for the player, or -1.
  int CheckForForceDecorRoom(int dialogue) const;

  // --- Going on
  void OnButtonClick(std::string_view name);
  void NextDialogue();
  // "goto:57" leads to that line of the table, anything else is an action.
  void ExecuteAction(const std::vector<std::string>& actions);
  void EndDialogue();
  // Whether a tap anywhere goes on.
  void SetDialogueTapToNext(bool on);

  // --- Marks on the screen
  bool IsArrowShowing() const;
  void HideArrow();
  // By name, as "t:" and a class, and either with the path of something below: "Client Item 0/Enter".
  static std::vector<SceneObject*> GetSceneObjects(std::string_view path);

 private:
  void Begin(const DialogueEventDataRow& event, bool force);
  void ShowDialogue(int dialogue, int counter, bool force);
  void ShowLine(const DialogueDataRow& line);
  void FreeMarkedObjects(const DialogueDataRow& line);
  bool TapGoesOn(const DialogueDataRow& line) const;
  void OnDialogueEvent(std::string trigger);
  void HideDialogue();
  Routine<> PlayEnd();
  void SetDialogShowed(int dialogue, bool isSkipped);
  void ShowSkipQuestion(bool shown);
  void SkipLessons();

  // Its lines, counted from 0; none behind the last one.
  const DialogueDataRow* LineOf(int dialogue, int counter) const;

  Ref<DialogueTalk> talk;
  Ref<DialogueChat> chat;
  Ref<DialogueLesson> lesson;
  Ref<DialogueMarks> marks;
  Ref<SceneObject> tapCatcher;
  Ref<SceneObject> skipButton;
  Tween skipSlide;
  Ref<SceneObject> skipQuestion;
  int dialogueToSkip = -1;
  bool endInProgress = false;
  // What the line points at isn't there: a tap has to do.
  bool isMarkMissing = false;
};

DialogueManager& Dialogues();
