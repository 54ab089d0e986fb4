// The windows around a lost attempt, and the lesson that gives the player a hammer.

#include "economy/boosters/BoosterData.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/SaveManager.h"
#include "pilot/Sample.h"
#include "session/SessionAssistant.h"
#include "session/levelend/WProgressLoseInfo.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueID.h"

static const Sample useBooster("use booster", [] {
  Core::Instance()->windowManager->ShowWindow("Game/WUseBoosterOffer", *BoosterData::Find("Double_Bomb"));
});

static const Sample progressLost("progress lost", [] {
  SessionAssistant* screen = SessionAssistant::main;
  screen->ShowTournamentOnLoseInfo();
  After(screen, 0.5f, [page = screen->ProgressLoseWindow] {
    for (const Ref<SceneObject>& block : {page->tournamentTrophyContainer, page->vivuzuDediduProgressContainer})
      block->SetActive(true);
    page->tournamentTrophyBeforeText->SetText("100%");
    page->tournamentTrophyAfterText->SetText("70%");
    page->vivuzuDediduProgressBeforeText->SetText("3");
    page->vivuzuDediduProgressAfterText->SetText("2");
  });
});

// It begins with level 8.
static const Sample hammerLesson("hammer lesson", [] {
  const auto lesson = static_cast<std::size_t>(DialogueID::Game_Hammer_Tutorial);
  SaveManager::playerData().privateData.dialogueShowed.at(lesson) = false;
});
