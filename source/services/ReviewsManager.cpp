/*
 * Offers the review page in two steps: a visit home prepares it, and PopUpReviewIfConditionMet
 * uses that up. The saved flag is set only in the dialog's callback, not when the dialog opens.
 */
#include "services/ReviewsManager.h"

#include <utility>

#include "engine/Classes.h"
#include "foundation/SaveManager.h"
#include "services/opinions/TestReviewDialog.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<ReviewsManager>;

ReviewsManager& Reviews() { return *Core::Instance()->reviewsManager; }
static const Feature reviewsFeature("reviews", {.onHomeVisit = [] { Reviews().PrepareForReviewPopUp(); }});

bool ReviewsManager::IsPopUpReviewConditionMet() {
  const PlayerData& player = SaveManager::playerData();
  const int levels = player.publicData.currentLevelPlayed;
  constexpr int each = 30;
  // Levels 30 and 60 pass, 0 and 31 don't.
  return !player.privateData.alreadyShowReviewAppWindow && levels > 0 && levels % each == 0 &&
         *DecorSceneController::decorSessionCount > 1;
}

void ReviewsManager::PopUpReviewIfConditionMet() {
  // A failed condition leaves isPrepared as it is; a met one clears it, so a second call opens
  // nothing until the next visit prepares it again.
  if (!IsPopUpReviewConditionMet() || !std::exchange(isPrepared, false)) return;
  TestReviewDialog::Open({this, [] {
                            bool& hasAsked = SaveManager::privateData().alreadyShowReviewAppWindow;
                            hasAsked = true;
                            SaveManager::SaveGame();
                          }});
}
