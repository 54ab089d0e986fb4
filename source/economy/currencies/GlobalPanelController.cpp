/*
 * Drives one counter on the screen: it follows the GlobalPanelBase of its type and moves the
 * displayed number towards the value that manager shows. Enabling subscribes it to two manager
 * events and offers it as the bound panel; disabling ends the subscriptions. A counter that isn't
 * bound counts on as soon as the value changes, while the bound one waits for the manager's call
 * or for the icons sent to it. Once its count ends with no icon under way, the bound counter
 * reports OnPanelAtRest, and the manager may then replace it or let it go.
 */
#include "economy/currencies/GlobalPanelController.h"

#include <algorithm>
#include <cmath>

#include "economy/currencies/GlobalPanelBase.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/Utilities.h"
#include "shell/AudioManager.h"
#include "shell/PanelController.h"
#include "shell/language/LocalizationTable.h"

template struct Registered<GlobalPanelController>;

void GlobalPanelController::Describe(Fields& f) { f("type", type)("text", text)("isAboveBlackBG", isAboveBlackBG); }

// Languages write large numbers differently.
void GlobalPanelController::OnCreate() {
  if (auto* table = LocalizationTable::Instance()) table->changed.Add(this, &GlobalPanelController::OnUpdateValue);
}

void GlobalPanelController::OnEnable() {
  GlobalPanelBase* manager = Manager();
  if (!manager) return;
  manager->OnDisplayUpdated.Add(this, &GlobalPanelController::ShowBalance);
  manager->OnValueUpdated.Add(this, &GlobalPanelController::OnBalanceChanged);
  // A plain SetPanel would only queue this counter while another is bound, so it offers itself
  // just when the place is free.
  if (!manager->Panel()) manager->SetPanel(this);
  UpdateValueToActualTotalValue();
}

void GlobalPanelController::OnDisable() {
  GlobalPanelBase* manager = Manager();
  if (!manager) return;
  manager->OnDisplayUpdated.Remove(this);
  manager->OnValueUpdated.Remove(this);
  manager->OnDisplayUpdated();
}

double GlobalPanelController::GetTotalValue() const {
  const GlobalPanelBase* manager = Manager();
  return manager ? manager->GetShownValue() : 0;
}

// The bound counter hears from its manager what to do.
void GlobalPanelController::OnBalanceChanged() {
  if (Manager()->Panel() != this) UpdateValue();
}

void GlobalPanelController::ShowBalance() {
  UpdateValueToActualTotalValue();
  OnCompleteUpdateValue();
}

void GlobalPanelController::UpdateValueToActualTotalValue() {
  // A count still running would overwrite the value with its next step.
  counting.Kill();
  valueDisplayed = GetTotalValue();
  OnUpdateValue();
}

void GlobalPanelController::UpdateValue() {
  Hold();
  const double from = valueDisplayed, to = GetTotalValue();
  counting = Tweens::Make(this, CountingTime(from, to),
                          [=, this](float part) {
                            valueDisplayed = from + (to - from) * part;
                            OnUpdateValue();
                          })
                 .Ease(Ease::OutSine)
                 .RealTime()
                 .OnDone(this, [=, this] {
                   valueDisplayed = to;
                   OnCompleteUpdateValue();
                 });
  if (isTemporaryWidget) counting.Id("global");
}

float GlobalPanelController::CountingTime(double from, double to) const {
  // A twentieth of a second per unit, at most one second: a change of 5 takes 0.25 s, one of 20 or
  // more takes 1 s.
  return static_cast<float>(std::min(std::abs(to - from) / 20, 1.));
}

void GlobalPanelController::OnUpdateValue() { text->SetText(Utilities::AddCommas(std::trunc(valueDisplayed))); }

void GlobalPanelController::Hold() {
  counting.Kill();
  leaving.Kill();
}

void GlobalPanelController::AwaitIcon() {
  Hold();
  ++objTweenedToThisWidget;
}

void GlobalPanelController::OnIconArrived() {
  --objTweenedToThisWidget;
  AudioManager::PlayEffect("prize_tween");
  object->SetLocalScale(1.1f);
  TweenScale(object, 1, 0.2f).RealTime();
  UpdateValue();
}

void GlobalPanelController::OnCompleteUpdateValue() {
  // The first icon to land may end its count while others still fly; the counter is at rest only
  // after the last one.
  if (objTweenedToThisWidget > 0 || Manager()->Panel() != this) return;
  if (!isTemporaryWidget) return Manager()->OnPanelAtRest();
  constexpr float timeToBeRead = 1;
  // Kept in a member so that Hold can call the departure off when another change comes within that
  // second.
  leaving = Later(this, timeToBeRead, [this] { Manager()->OnPanelAtRest(); });
}

Vector2 GlobalPanelController::PlaceOfTexts() const {
  return PanelController::RestingPlace(*object) + Vector2{1.4f, -0.75f};
}

void GlobalPanelController::Leave() {
  Hold();
  object->Get<PanelController>()->TweenOut({this, [this] { object->Destroy(); }});
}
