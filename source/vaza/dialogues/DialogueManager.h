#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Event.h"
#include "vaza/dialogues/DialogueID.h"

struct DialogueDataRow;

// Story and tutorial dialogues. None are told yet.
class DialogueManager final : public Component {
 public:
  // Anything may raise it with a trigger; dialogues go on by it.
  Event<std::string> DialogueEvent;
  // What lines ask of the screen.
  Event<std::string> DialogueActionEvent;

  // --- Of the dialogue that runs
  Event<const DialogueDataRow&> DialogueShow;  // before a line is shown
  Event<int> DialogueEnded;
  int currentDialogueId = -1;
  int currentDialogueCounter = -1;  // its line, from 0
  bool IsShowing() const { return currentDialogueId != -1; }
  bool IsDialogueShowing(DialogueID dialogue) const { return currentDialogueId == static_cast<int>(dialogue); }
  bool IsDialogueShown(int /*event*/) const { return false; }
  bool IsDialogueShown(DialogueID dialogue) const { return IsDialogueShown(static_cast<int>(dialogue)); }
  // True when it started one.
  bool CheckForAvailableTutorial(bool /*force*/) { return false; }
  void ShowDialogueIfMetRequirement(DialogueID) {}
  void SetDialogueTapToNext(bool) {}
};
