#include "economy/currencies/GlobalPanelController.h"

#include <cmath>

#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PointsManager.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"

static const Registered<GlobalPanelController> registered;

namespace {

GlobalPanelBase* ManagerOf(GlobalPanelType type) {
  const Core& core = *Core::Instance();
  switch (type) {
    case GlobalPanelType::Gem: return core.gemsManager;
    case GlobalPanelType::Point: return core.pointsManager;
    case GlobalPanelType::SeasonalCurrency: return core.seasonalCurrencyManager;
    default: return core.coinsManager;
  }
}

}  // namespace

void GlobalPanelController::Describe(Fields& f) { f("type", type)("text", text); }

void GlobalPanelController::OnFirstFrame() {
  GlobalPanelBase* manager = ManagerOf(type);
  if (!manager) return;
  manager->OnValueUpdated.Add(this, [this, manager] { CountTo(manager->GetValue()); });
  Show(manager->GetValue());
}

void GlobalPanelController::CountTo(double balance) {
  Tweens::Kill(this);
  TweenValue(this, static_cast<float>(valueDisplayed), static_cast<float>(balance), 0.8f,
             [this](float amount) { Show(amount); })
      .Ease(Ease::OutQuad)
      .RealTime()
      .OnDone(this, [this, balance] { Show(balance); });
}

void GlobalPanelController::Show(double amount) {
  valueDisplayed = amount;
  text->SetText(Utilities::AddCommas(std::trunc(amount)));
}
