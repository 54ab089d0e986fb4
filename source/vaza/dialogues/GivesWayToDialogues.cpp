/*
 * Fades its canvas group out while a dialogue runs and back in afterwards, by asking the dialogue
 * manager on each frame.
 */
#include "vaza/dialogues/GivesWayToDialogues.h"

#include <algorithm>

#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/SceneObject.h"
#include "vaza/dialogues/DialogueManager.h"

template struct Registered<GivesWayToDialogues>;

void GivesWayToDialogues::OnFrame() {
  constexpr float seconds = 0.15f;
  // A frame of 0.03 seconds moves alpha by 0.2, so a whole fade takes five of them.
  const float step = Clock::RealFrameTime() / seconds;
  float& alpha = object->Get<CanvasGroup>()->alpha;
  alpha = std::clamp(alpha + (Dialogues().IsShowing() ? -step : step), 0.f, 1.f);
}
