// What the day brings by itself.

#include "engine/RunState.h"
#include "engine/Setup.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Settings.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"

namespace {

RunState<int> lastCards(-1);  // the visit in which they came

void ShowCards() {
  constexpr int levelToUnlock = 28;
  const PlayerData& player = SaveManager::playerData();
  if (Days::IsNewSince(player.privateData.lastDailyBonusShowed) &&
      (Settings::Get().cheatActivate || player.publicData.currentLevelPlayed >= levelToUnlock) &&
      HomePopUp::Open("Decor/WDailyBonus"))
    *lastCards = *DecorSceneController::decorSessionCount;
}
const HomePopUp cards("daily cards", &ShowCards, [] { return outside->isServerTimeKnown(); });

// On the third visit of a run, if the cards came just before.
void ShowSocialPage() {
  if (*lastCards == 2 && *DecorSceneController::decorSessionCount == 2 && !SaveManager::privateData().hasLikedPage &&
      !Setup::Text("page.address").empty())
    HomePopUp::Open("AllScene/WJoinPage");
}
const HomePopUp page("social page", &ShowSocialPage);

}  // namespace
