// What comes up by itself when the player comes home (HomePopUp.h), and what the home itself has to show before.

#include "board/levels/LevelData.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/shop/IAPManager.h"
#include "engine/SceneObject.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "services/LocalNotificationManager.h"
#include "services/ReviewsManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"
#include "vaza/home/LevelStar.h"

// The rest waits for the next visit.
void DecorSceneController::RemovePopUpCor() {
  popUp.Stop();
  isCheckingPopUp = false;
}

Routine<> DecorSceneController::CheckForPopUp() {
  isCheckingPopUp = true;
  co_await HomePopUp::Quiet();
  Coins().LetArrive(playButton->Position());
  if (LevelStar::Instance().ShouldShowStarAnim()) co_await ShowEarnedStar();
  if (LevelData::Instance()->HasPassedNormalLeveling()) {
    co_await TweenChangePlayButton();
    Dialogues().ShowDialogueIfMetRequirement(DialogueID::Last_Level);
  }
  Dialogues().CheckForAvailableTutorial(false);
  if (!Dialogues().IsShowing()) uiCanvasRT->SetActive(true);
  CheckUIRequirement();
  co_await HomePopUp::Quiet();
  co_await HomePopUp::ShowAll();
  isCheckingPopUp = false;
}

// What a day brings comes with a visit. So whoever is at home at midnight comes anew, once nothing else goes on.
Routine<> DecorSceneController::WelcomeNewDay() {
  const DateTime arrival = outside->now();
  co_await Until([arrival] { return Days::IsNewSince(arrival); });
  co_await Until([this] { return HasCompleteCheckPopup() && HomePopUp::Quiet().done(); });
  Core::Instance()->LoadScene(SceneID::DecorScene);
}

namespace {

// --- Of services that only ask here

void FollowReminder() { Notifications().Follow(); }
const HomePopUp notification("notification", &FollowReminder,
                             [] { return Notifications().clickedNotificationID >= 0; });

// The result of a race or a month leads to its list, and so does the help of the leagues.
constexpr int windows = 2;

Routine<> ShowQueue() {
  std::vector<Callback<>>& queue = *DecorSceneController::popUpActionList;
  while (!queue.empty() && HomePopUp::HasRoom(windows)) {
    const Callback<> show = queue.front();
    queue.erase(queue.begin());
    show();
    co_await HomePopUp::Read(windows);
  }
}

const HomePopUp queue("queue", &ShowQueue, [] { return !DecorSceneController::popUpActionList->empty(); });

Routine<> GiveOwedPurchases() {
  IAPManager& purchases = Purchases();
  const std::vector<std::string> owed = purchases.Owed();
  for (std::size_t i = 0; i < owed.size(); ++i) {
    purchases.HandleFailedPurchase(owed[i], static_cast<int>(owed.size() - i));
    co_await HomePopUp::Quiet();
  }
}
const HomePopUp owedPurchases("owed purchases", &GiveOwedPurchases);

const HomePopUp review("review", [] { Reviews().PopUpReviewIfConditionMet(); });

}  // namespace
