// The windows around a lost attempt, and the lessons in levels, which can be heard again.

#include <algorithm>

#include "board/BoosterData.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/SaveManager.h"
#include "pilot/Sample.h"
#include "session/SessionAssistant.h"
#include "session/levelend/WProgressLoseInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueEventData.h"

// The booster's row is dereferenced, so its name has to exist in the data.
static const Sample useBooster("use booster", [] {
  Windows().ShowWindow("Game/WUseBoosterOffer", *BoosterData::Find("Double_Bomb"));
});

static const Sample progressLost("progress lost", [] {
  const Ref<SessionAssistant> screen = SessionAssistant::main.Get();
  screen->ShowTournamentOnLoseInfo();
  // The page is filled half a second after it was asked for, so these values replace what it
  // showed until then. Both containers are switched on here, whether or not the player has such
  // progress.
  After(screen, 0.5f, [page = screen->ProgressLoseWindow] {
    for (const Ref<SceneObject>& block : {page->tournamentTrophyContainer, page->vivuzuDediduProgressContainer})
      block->SetActive(true);
    page->tournamentTrophyBeforeText->SetText("100%");
    page->tournamentTrophyAfterText->SetText("70%");
    page->ShowJars(6);
  });
});

// Marks each dialogue that requires the match scene as not yet shown. The requirement has to equal
// this text in full. An event's id is its index in the list of shown dialogues, and at() throws
// when the list is too short.
static const Sample levelLessons("lessons", [] {
  for (const DialogueEventDataRow& event : DialogueEventData::Instance().Rows)
    if (std::count(event.Requirement.begin(), event.Requirement.end(), "currentscene:Match3Scene"))
      SaveManager::privateData().dialogueShowed.at(static_cast<std::size_t>(event.Id)) = false;
});
