#include "session/levelend/GivingUp.h"

#include "board/levels/LevelData.h"
#include "developer/TestingManager.h"
#include "foundation/RecordMirror.h"
#include "foundation/SaveManager.h"
#include "session/LevelKind.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/windows/WindowManager.h"

namespace {

void Open(std::string_view window, std::any data = {}) {
  Core::Instance()->windowManager->ShowWindow(window, std::move(data));
}

}  // namespace

bool GivingUp::GoHomeWithoutAnother() {
  if (LevelKind::Current().hasTry()) return false;
  Core::Instance()->LoadScene(SceneID::DecorScene, {.then = [] { Open(LevelKind::Current().window); }});
  return true;
}

void GivingUp::Confirm(bool declinedMoves) {
  const bool isTesting = TestingManager::TESTING_BUILD();
  const bool isNormal = LevelData::Instance()->CurrentLevelType == BuildConfig::LevelType::Normal;
  LevelKind::Current().countLoss();
  if (isNormal && !declinedMoves) SaveManager::playerData().privateData.oneShotFailed = true;
  RecordMirror::NoteDeed();  // a lost level counts for the day's tasks, too
  SaveManager::SaveGame();
  if (isTesting && declinedMoves) return Open("Decor/WHeadStartBooster");
  if (GoHomeWithoutAnother()) return;
  if (const BoosterDataRow* offered = LevelData::Instance()->CheckUseBoosterOffer())
    return Open("Game/WUseBoosterOffer", *offered);
  Open(isTesting ? "Decor/WHeadStartBooster" : "Game/WRetryLevel");
}
