/*
 * Books a lost attempt and chooses what the player sees next. Confirm first counts and saves the
 * loss, then goes home if no try is left, or else opens a window with a booster offer or a retry.
 * Separately, a level that was begun but never ended is closed and announced through a HomePopUp.
 */
#include "session/levelend/GivingUp.h"

#include "board/levels/LevelData.h"
#include "developer/TestingManager.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/SaveManager.h"
#include "session/LevelKind.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomePopUp.h"

namespace {

void Open(std::string_view window, std::any data = {}) { Windows().ShowWindow(window, std::move(data)); }

void CountLoss(bool declinedMoves) {
  const SaveManager::Together together;
  LevelKind::Current().countLoss(declinedMoves);
  LevelKind::End();
  RecordMirror::NoteDeed();  // a lost level counts for the day's tasks, too
  SaveManager::SaveGame();
}

}  // namespace

bool GivingUp::GoHomeWithoutAnother() {
  if (LevelKind::Current().hasTry()) return false;
  // The window opens only after the scene has loaded, and the level kind is asked for it at that
  // moment.
  Core::Instance()->LoadScene(SceneID::DecorScene, {.then = [] { Open(LevelKind::Current().window); }});
  return true;
}

void GivingUp::Confirm(bool declinedMoves) {
  const bool isTesting = TestingManager::TESTING_BUILD();
  // Counted before asking for another try, so that hasTry answers for the state after the loss.
  CountLoss(declinedMoves);
  if (isTesting && declinedMoves) return Open("Decor/WHeadStartBooster");
  if (GoHomeWithoutAnother()) return;
  // An offer takes the place of the plain retry window; null means there is none.
  if (const BoosterDataRow* offered = LevelData::Instance()->CheckUseBoosterOffer())
    return Open("Game/WUseBoosterOffer", *offered);
  Open(isTesting ? "Decor/WHeadStartBooster" : "Game/WRetryLevel");
}

// A level that nobody ended was paid for, and series end with it.
static void TellOfLeftLevel() {
  if (!SaveManager::playerData().hasBegunLevel) return;
  LevelKind::End();
  Windows().ShowInfo(
      {.message = outside->translate("left_level", "The last level was left before its end, so it counts as lost.")});
}
static const HomePopUp leftLevel("left level", &TellOfLeftLevel);
