/*
 * Gives out prizes of ended events and remembers them until home has shown them. Pay adds them to
 * the player's belongings and also merges them into `latePrizes` in the save. The pop-up is due
 * while that list holds something, and showing it empties the list.
 */
#include "events/LatePrizes.h"

#include <utility>

#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "shell/Feature.h"
#include "social/inbox/WClaimGift.h"
#include "vaza/home/HomePopUp.h"

namespace {

std::vector<RegularData>& Unseen() { return SaveManager::playerData().latePrizes; }

void ShowLatePrizes() {
  HomePopUp::Open("Decor/WClaimGift",
                  WClaimGiftData{.description = outside->translate(
                                     "late_prizes", "Time is up, but these prizes were still waiting for you."),
                                 .rewards = std::exchange(Unseen(), {}),
                                 .title = outside->translate("congratulations", "Congratulations")});
  // Must follow the opening, which empties the list through std::exchange; without this save a
  // restart would bring the same prizes up again.
  SaveManager::SaveGame();
}
const HomePopUp latePrizesPopUp("late prizes", &ShowLatePrizes, [] { return !Unseen().empty(); });

// The other record has its own.
const Feature latePrizesFeature("late prizes", {.onRecordReplaced = [] { Unseen().clear(); }});

}  // namespace

void LatePrizes::Pay(const std::vector<RegularData>& prizes, const Utilities::RewardTags& tags) {
  Utilities::AddRegular(prizes, false, {}, tags);
  for (const RegularData& prize : prizes) Utilities::Merge(Unseen(), prize);
}
