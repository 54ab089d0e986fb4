// How changes of a currency are shown: the counter that is bound, icons that fly to it, floating texts.

#include <algorithm>
#include <cmath>

#include "economy/currencies/Currency.h"
#include "economy/currencies/GlobalPanelBase.h"
#include "economy/currencies/GlobalPanelController.h"
#include "engine/Camera.h"
#include "engine/Image.h"
#include "engine/ObjectPool.h"
#include "engine/Random.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Tween.h"
#include "foundation/Utilities.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/PanelController.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"

std::string GlobalPanelBase::Icon() const { return Currency::Of(Type()).icon; }

void GlobalPanelBase::Init() {
  SceneObject* canvas = Core::Instance()->topLayerCanvasGO;
  const std::string name = Icon() + " Pool";
  imagePool = ObjectPool::Make(name, Templates::Find("AllScene/Currency Icon"), 1, canvas);
}

void GlobalPanelBase::KillAllTweenAndDeactive() {
  // The tweens go first, because a flight still running would keep moving an icon that is already
  // back in the pool.
  for (const SceneObject* icon : imagePool->object->Children()) Tweens::Kill(icon);
  imagePool->HideAll();
}

// --- The bound counter

void GlobalPanelBase::SetPanel(GlobalPanelController* newPanel, bool force, bool setFallbackPanelIfForce) {
  // The bound counter keeps its place; the new one waits until OnPanelAtRest takes it up. A later
  // caller replaces the one that waits.
  if (panel && !force) {
    newPanelToSet = newPanel;
    return;
  }
  // Counters that no longer exist are dropped, and so is the new one, which must not be its own
  // fallback.
  std::erase_if(fallbackPanels, [newPanel](const auto& one) { return !one || one == newPanel; });
  // A temporary counter isn't worth remembering: Bind sends it away a moment later.
  if (setFallbackPanelIfForce && panel && panel != newPanel && !panel->isTemporaryWidget)
    fallbackPanels.push_back(panel);
  Bind(newPanel);
}

void GlobalPanelBase::SetPanelToNull(bool force) {
  newPanelToSet = nullptr;
  // A counter that still counts or awaits icons may finish first; the wish is remembered and
  // carried out by OnPanelAtRest.
  setToNull = panel && panel->IsBusy() && !force;
  if (!setToNull) Bind(TakeFallback());
}

// The one that was bound last and is still there.
Ref<GlobalPanelController> GlobalPanelBase::TakeFallback() {
  Ref<GlobalPanelController> fallback;
  while (!fallback && !fallbackPanels.empty()) {
    fallback = fallbackPanels.back();
    fallbackPanels.pop_back();
  }
  return fallback;
}

void GlobalPanelBase::Bind(GlobalPanelController* newPanel) {
  // A temporary counter that loses its place has nobody left to dismiss it, so it leaves here. The
  // new one jumps to the current value without counting.
  if (panel && panel != newPanel && panel->isTemporaryWidget) panel->Leave();
  panel = newPanel;
  if (panel) panel->UpdateValueToActualTotalValue();
}

void GlobalPanelBase::OnPanelAtRest() {
  // The remembered wish is used up here even when a queued counter takes the place, or it would
  // unbind that one later.
  const bool isOver = std::exchange(setToNull, false) || panel->isTemporaryWidget;
  if (newPanelToSet)
    SetPanel(std::exchange(newPanelToSet, nullptr), true, true);
  else if (isOver)
    SetPanelToNull(true);
}

GlobalPanelController* GlobalPanelBase::ShowPanelAboveWindows(bool isAlone) {
  SceneObject* ground = Core::Instance()->topLayerCanvasGO->Find("Counters");
  ground->PutFirst();
  SceneObject* made = Templates::Make(Currency::Of(Type()).panel, ground);
  auto* controller = made->Get<GlobalPanelController>();
  controller->isAboveBlackBG = true;
  // Forced, so it takes over at once; a lasting counter that was bound becomes a fallback and
  // returns when this one goes.
  SetPanel(controller, true, true);
  auto* slide = made->Get<PanelController>();
  if (isAlone) slide->HangAt(made->Rect()->Size().x / 2 + 55);
  slide->TweenIn();
  return controller;
}

// One that the player can see.
void GlobalPanelBase::FindPanel() {
  if (!imagePool) return;
  if (!panel) Bind(TakeFallback());
  const SceneObject* window = Windows().CurrentActiveWindow();
  // Only an open window covers a counter, and not one that is marked as above the dark ground or
  // that is itself below the window's object.
  const bool isCovered = panel && window && !panel->isAboveBlackBG && !panel->object->IsBelow(window);
  if (panel && panel->IsActiveAndEnabled() && !isCovered) return;
  // Marked as temporary, it is dismissed by OnPanelAtRest once the change has been shown.
  ShowPanelAboveWindows()->isTemporaryWidget = true;
}

// --- Changes

void GlobalPanelBase::ShowGain(double amount, Vector2 fromPosition) {
  if (const char* sound = Currency::Of(Type()).gainSound) AudioManager::PlayEffect(sound);
  if (!imagePool) return;
  const Vector2 from = Camera::OnCanvas(fromPosition);
  Tooltips().ShowGotSomethingText(Utilities::GetIcon(Icon()) + "+" + Utilities::AddCommas(std::trunc(amount)), from,
                                  Color::Parse("#5CC03C", {}));
  // One icon for 1, two for 2, three for anything above; an amount below 1 gives none, and the
  // counter is updated directly.
  LetIconsFly(amount > 2 ? 3 : static_cast<int>(std::max(amount, 0.)), from);
}

void GlobalPanelBase::LetArrive(Vector2 fromPosition) {
  // Emptied before anything flies, so a second call finds 0 and shows nothing twice.
  const double amount = std::exchange(keptBack, 0);
  if (amount == 0) return;
  FlyToPanel(amount, fromPosition);
  OnValueUpdated();  // the other counters show it at once
}

void GlobalPanelBase::FlyToPanel(double amount, Vector2 fromPosition) {
  // A counter that is inactive needs no icons: it reads the value afresh in its OnEnable.
  if (!imagePool || !panel || !panel->IsActiveAndEnabled()) return;
  constexpr double most = 7;
  if (const char* sound = Currency::Of(Type()).gainSound) AudioManager::PlayEffect(sound);
  // One icon per unit up to seven, each starting 0.07 s after the one before: 3 sends three, 500
  // sends seven.
  LetIconsFly(static_cast<int>(std::min(amount, most)), Camera::OnCanvas(fromPosition), 0.07f);
}

void GlobalPanelBase::LetIconsFly(int count, Vector2 from, float pause) {
  // Without icons there is no arrival that would start the count.
  if (count == 0) panel->UpdateValue();
  for (int i = 0; i < count; ++i) {
    SceneObject* icon = imagePool->Take(from, Random::Range(0.f, 360.f));
    icon->Get<Image>()->sprite = Core::Instance()->IconSprite(Icon());
    // Each icon is announced at launch, not at take-off after its delay, so an early arrival still
    // finds the later ones outstanding and the counter doesn't rest too soon.
    panel->AwaitIcon();
    // The counter may slide in meanwhile, or give its place to another.
    const Ref<GlobalPanelController> target = panel;
    Tweens::Make(icon, 0.8f,
                 [=](float part) {
                   // The goal is read at each step, so the flight follows a counter that moves. If
                   // the counter is gone, the icon stays where it is until it is hidden.
                   if (target) icon->SetPosition(Lerp(from, target->object->Position(), part));
                 })
        .Ease(Ease::InQuart)
        .Delay(static_cast<float>(i) * pause)
        .RealTime()
        .Id("global")
        .OnDone(this, [=] {
          icon->SetActive(false);
          if (target) target->OnIconArrived();
        });
    // The shifts add up, so the starting points wander a little instead of lying on one spot.
    from += {Random::Range(-0.3f, 0.3f), Random::Range(-0.3f, 0.3f)};
  }
}

void GlobalPanelBase::ShowLoss(double amount) {
  if (!imagePool) return;
  constexpr float timeToSlideIn = 0.5f;
  // The old number stays on display until the count down starts below.
  panel->Hold();
  const auto show = [this, amount] {
    // The counter can have gone during the delay.
    if (!panel) return;
    panel->UpdateValue();
    Tooltips().ShowGotSomethingText(Utilities::GetIcon(Icon()) + "-" + Utilities::AddCommas(std::trunc(amount)),
                                    panel->PlaceOfTexts(), Color::Parse("#F0505A", {}), 72, 2, false);
  };
  // A temporary counter has only just begun to slide in, so the loss waits half a second until
  // players can see it there.
  Later(this, panel->isTemporaryWidget ? timeToSlideIn : 0, show);
}
