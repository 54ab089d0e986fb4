#include "vaza/home/LevelStar.h"

#include <algorithm>
#include <array>
#include <utility>

#include "backend/cloud/BackendManager.h"
#include "engine/SceneObject.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/EarnStarAnim.h"

namespace {

constexpr std::array boxTargets{3, 3, 4, 5, 6, 7, 7};

PrivateData& Player() { return SaveManager::playerData().privateData; }

}  // namespace

int LevelStar::BoxProgress() const { return Player().starBoxProgress; }

int LevelStar::BoxTarget() const {
  return boxTargets[static_cast<std::size_t>(std::clamp<int>(Player().boxTargetLevel, 0, boxTargets.size() - 1))];
}

void LevelStar::IncreaseCounter(int stars) {
  previousAmount = BoxProgress();
  if (!HasReachedBoxTarget()) {
    Player().starBoxProgress += stars;
    showEarnedStar = true;
    if (std::exchange(shouldEarnBonusStar, false) && !HasReachedBoxTarget()) {
      ++Player().starBoxProgress;
      ++stars;
    }
  }
  showBonusStar |= stars > 1;
  Player().totalStars += stars;
  BackendManager::UpdatePlayerData({&Player().totalStars, &Player().starBoxProgress});
}

void LevelStar::ShowWindow(Callback<> onClosed) {
  Core::Instance()->windowManager->ShowWindow("Decor/WOpenStarBox", onClosed);
}

void LevelStar::StartNextBox() {
  Player().starBoxProgress = 0;
  Player().boxTargetLevel = std::min<int>(Player().boxTargetLevel + 1, boxTargets.size() - 1);
  SaveManager::SaveGame();
  BackendManager::UpdatePlayerData({&Player().starBoxProgress});
}

void LevelStar::ShowStarAnim(SceneObject& effect, Vector2 source, Vector2 target) {
  effect.Get<EarnStarAnim>()->Play(source, target, std::exchange(showBonusStar, false));
  showEarnedStar = false;
}
