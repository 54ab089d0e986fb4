#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Event.h"
#include "vaza/dialogues/DialogueID.h"

// Story and tutorial dialogues. None are told yet.
class DialogueManager final : public Component {
 public:
  // Anything may raise it with a trigger; dialogues go on by it.
  Event<std::string> DialogueEvent;
  // What lines ask of the screen.
  Event<std::string> DialogueActionEvent;

  int currentDialogueId = -1;
  bool IsShowing() const { return currentDialogueId != -1; }
  bool IsDialogueShown(int /*event*/) const { return false; }
  bool IsDialogueShown(DialogueID dialogue) const { return IsDialogueShown(static_cast<int>(dialogue)); }
  // True when it started one.
  bool CheckForAvailableTutorial(bool /*force*/) { return false; }
  void ShowDialogueIfMetRequirement(DialogueID) {}
  void SetDialogueTapToNext(bool) {}
};
