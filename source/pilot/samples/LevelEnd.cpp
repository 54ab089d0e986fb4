// The windows around a lost attempt, and the lesson that gives the player a hammer.

#include "economy/boosters/BoosterData.h"
#include "engine/World.h"
#include "foundation/SaveManager.h"
#include "pilot/Sample.h"
#include "session/levelend/WProgressLoseInfo.h"
#include "shell/Core.h"
#include "shell/UIAssistant.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueID.h"

static const Sample useBooster("use booster", [] {
  Core::Instance()->windowManager->ShowWindow("Game/WUseBoosterOffer", *BoosterData::Find("Double_Bomb"));
});

static const Sample progressLost("progress lost", [] {
  UIAssistant::main->ShowPage("ProgressLoseInfo");
  auto* page = World::Find<WProgressLoseInfo>();
  for (const Ref<SceneObject>& block : {page->tournamentTrophyContainer, page->vivuzuDediduProgressContainer})
    block->SetActive(true);
});

// It begins with level 8.
static const Sample hammerLesson("hammer lesson", [] {
  const auto lesson = static_cast<std::size_t>(DialogueID::Game_Hammer_Tutorial);
  SaveManager::playerData().privateData.dialogueShowed.at(lesson) = false;
});
