/*
 * Checks every frame whether leaving would cost a life, so the heart follows a change at once; it
 * shows only in normal levels.
 */
#include "session/levelend/LeaveCost.h"

#include "board/levels/LevelData.h"
#include "economy/lives/LifeManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"

template struct Registered<LeaveCost>;

void LeaveCost::Describe(Fields& f) { f("heart", heart); }

void LeaveCost::OnFrame() {
  const bool isPaidInLives = LevelData::Instance()->IsNormal();
  heart->SetActive(isPaidInLives && LifeManager::Instance().HasLevelCostLife());
}
