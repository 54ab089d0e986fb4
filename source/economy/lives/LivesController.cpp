#include "economy/lives/LivesController.h"

#include <cmath>
#include <cstdio>

#include "economy/lives/LifeManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"

static const Registered<LivesController> registered;

namespace {

// "24:10", or "1:05:00" from an hour on.
std::string Countdown(double seconds) {
  const int left = static_cast<int>(std::ceil(seconds));
  char text[32];
  if (left < 3600)
    std::snprintf(text, sizeof text, "%02d:%02d", left / 60, left % 60);
  else
    std::snprintf(text, sizeof text, "%d:%02d:%02d", left / 3600, left / 60 % 60, left % 60);
  return text;
}

}  // namespace

void LivesController::Describe(Fields& f) { f("livesText", livesText)("livesRefillTimeText", livesRefillTimeText); }

void LivesController::OnFirstFrame() {
  LifeManager::Instance().changed.Add(this, &LivesController::Show);
  Repeat(this, 0, 1, [this] { Show(); }).RealTime();
}

void LivesController::Show() {
  LifeManager& lives = LifeManager::Instance();
  lives.Refill();
  if (lives.IsInfiniteLife()) {
    livesText->SetText("∞");
    livesRefillTimeText->SetText(Countdown(lives.GetInfiniteLiveTimeLeft()));
    return;
  }
  livesText->SetText(std::to_string(lives.CurrentLives()));
  const double wait = lives.SecondsToNextLife();
  livesRefillTimeText->SetText(wait > 0 ? Countdown(wait) : outside->translate("full", "Full"));
}
