/*
 * Shows the lives and the time that goes with them. It redraws everything from LifeManager on each
 * change and on each tick, and it is also what starts the manager's timer through Init.
 */
#include "economy/lives/LivesController.h"

#include "economy/lives/LifeManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "foundation/CooldownManager.h"
#include "foundation/Outside.h"
#include "shell/Core.h"

template struct Registered<LivesController>;

void LivesController::Describe(Fields& f) {
  f("icon", icon)("livesText", livesText)("livesRefillTimeText", livesRefillTimeText);
}

void LivesController::OnFirstFrame() {
  LifeManager& lives = LifeManager::Instance();
  const auto show = [this](int, int) { Show(); };
  lives.LivesAdded.Add(this, show);
  lives.LivesReduced.Add(this, show);
  lives.TimeUpdated.Add(this, [this](double) { Show(); });
  // Called after the listeners are added, so the first tick is not missed.
  lives.Init();
  Show();
}

void LivesController::Show() {
  const LifeManager& lives = LifeManager::Instance();
  const bool isEndless = lives.IsInfiniteLife();
  icon->sprite = Core::Instance()->IconSprite(isEndless ? "infinite_life" : "life");
  livesText->object->SetActive(!isEndless);
  livesText->SetText(std::to_string(lives.CurrentLives()));
  // Endless lives show the time until they end, otherwise the time until the next life. When all
  // lives are there the latter is -1, which the next line turns into "Full".
  const double wait = isEndless ? lives.GetInfiniteLiveTimeLeft() : lives.GetNextLiveTimeLeft();
  livesRefillTimeText->SetText(wait < 0 ? outside->translate("full", "Full")
                                        : CooldownManager::GetCooldownTextFromTimeLeft(wait));
}
