/*
 * Counts the stars of won levels in the saved data and shows them on the star box's button. A win
 * calls IncreaseCounter, which remembers the amount before and marks a flight as due. The button
 * shows that old amount until ShowStarAnim has played and the effect is gone. StartNextBox empties
 * the box and moves on to the next target.
 */
#include "vaza/home/LevelStar.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Feature.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/EarnStarAnim.h"
#include "vaza/home/HomeButton.h"

namespace {

constexpr std::array boxTargets{3, 3, 4, 5, 6, 7, 7};

}  // namespace

int LevelStar::BoxProgress() const { return SaveManager::privateData().starBoxProgress; }

int LevelStar::BoxTarget() const {
  // Levels outside the table are pulled back to its ends: level 9 becomes index 6, a target of 7.
  return boxTargets[static_cast<std::size_t>(
      std::clamp<int>(SaveManager::privateData().boxTargetLevel, 0, boxTargets.size() - 1))];
}

void LevelStar::IncreaseCounter(int stars) {
  // Taken before anything is added, since the button shows it while the star flies.
  previousAmount = BoxProgress();
  PrivateData& player = SaveManager::privateData();
  if (!HasReachedBoxTarget()) {
    player.starBoxProgress += stars;
    showEarnedStar = true;
    // The exchange comes first, so the bonus is used up even if it no longer fits. With a target
    // of 5, a win at 3 plus a bonus gives 5 and two stars; at 4 the first star fills the box and
    // the bonus is lost.
    if (std::exchange(shouldEarnBonusStar, false) && !HasReachedBoxTarget()) {
      ++player.starBoxProgress;
      ++stars;
    }
  }
  // `|=` keeps the mark of an earlier bonus that hasn't been shown yet. The total below grows even
  // when the box is full.
  showBonusStar |= stars > 1;
  player.totalStars += stars;
  SaveManager::SaveGame();
}

static const Feature starBox("star box", {.afterWinCounts = [] { LevelStar::Instance().IncreaseCounter(1); },
                                          .onLevelLost = [] { LevelStar::Instance().shouldEarnBonusStar = false; }});

void LevelStar::ShowWindow(Callback<> onClosed) { Windows().ShowWindow("Decor/WOpenStarBox", onClosed); }

void LevelStar::StartNextBox() {
  PrivateData& player = SaveManager::privateData();
  player.starBoxProgress = 0;
  // Behind the last entry the level stays there, so later boxes keep its target.
  player.boxTargetLevel = std::min<int>(player.boxTargetLevel + 1, boxTargets.size() - 1);
  SaveManager::SaveGame();
}

void LevelStar::ShowStarAnim(SceneObject& effect, Vector2 source, Vector2 target) {
  effect.Get<EarnStarAnim>()->Play(source, target, std::exchange(showBonusStar, false));
  // Cleared only after the effect plays; from then on BoxLabel knows of the flight by finding the
  // effect itself.
  showEarnedStar = false;
}

// --- Its button at home

namespace {

void OpenBox() {
  if (!LevelStar::Instance().HasReachedBoxTarget()) return void(Windows().ShowWindow("Decor/WStarBoxInfo"));
  Dialogues().DialogueEvent("star_box_clicked");
  LevelStar::Instance().ShowWindow({});
}

HomeButton::Label BoxLabel() {
  const LevelStar& stars = LevelStar::Instance();
  const bool isOnItsWay = stars.ShouldShowStarAnim() || World::Find<EarnStarAnim>();
  const int shown = isOnItsWay ? stars.PreviousAmount() : stars.BoxProgress();
  if (shown >= stars.BoxTarget()) return {outside->translate("open", "Open"), HomeButton::Tone::Ready};
  return std::to_string(shown) + "/" + std::to_string(stars.BoxTarget());
}

// During a season the box holds some.
std::string CouponsInBox() {
  if (!Season().isActive()) return {};
  return Utilities::GetIcon("seasonal_coupon") + " " + std::to_string(SeasonalManager::STAR_BOX_REWARD);
}

const HomeButton button({.name = "Star Box",
                         .place = HomeButton::Left,
                         .order = 10,
                         .icon = "star_gift",
                         .tap = &OpenBox,
                         .label = &BoxLabel,
                         .promo = &CouponsInBox,
                         .pressedAs = "star_box"});

}  // namespace
