/*
 * Looks in each frame, while the level waits for the player and no dialogue shows, for contents of
 * the field without a mark in the preferences, and rings for those that no lesson covers.
 */
#include "session/view/FirstHelp.h"

#include <algorithm>

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Preferences.h"
#include "engine/SceneObject.h"
#include "foundation/SaveManager.h"
#include "session/FieldAssistant.h"
#include "shell/Core.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueManager.h"

template struct Registered<FirstHelp>;

// A line that points at all of its kind.
bool FirstHelp::HasLesson(const std::string& name) {
  // For a content named Box the sign is t:Box.
  const auto& lines = DialogueData::Instance().Rows;
  return std::any_of(lines.begin(), lines.end(), [sign = "t:" + name](const DialogueDataRow& line) {
    return std::find(line.Arrow.begin(), line.Arrow.end(), sign) != line.Arrow.end();
  });
}

void FirstHelp::OnFrame() {
  const DialogueManager* dialogues = Core::Instance() ? Core::Instance()->dialogueManager.Get() : nullptr;
  if (!SessionInfo::IsIn(PlayingMode::Wait) || (dialogues && dialogues->IsShowing())) return;
  for (const std::string& name : FieldAssistant::main->slotContentList) {
    const std::string key = "met_" + name;
    if (Preferences::Has(key)) continue;
    // Marked before the lesson is looked up, so a content with a lesson counts as met too.
    Preferences::SetInt(key, 1);
    if (SaveManager::playerData().skipTutorial || !HasLesson(name)) object->Get<ClipPlayer>()->Play("Ring");
  }
}
