/*
 * Shows the event's state on a panel button and plays the filling of its bar after a win.
 * UpdateView runs repeatedly and works out visibility, greying, text and wobble anew from
 * MovesCollector. ShowWin brings the panel in, lets the button use up movesLeft for its animation,
 * then opens the window if a reward waits and holds the win sequence until no window is open.
 */
#include "events/movescollector/MovesCollectorButton.h"

#include <algorithm>

#include "board/levels/LevelData.h"
#include "economy/offers/BoosterShopManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "events/RemoteEventManager.h"
#include "events/movescollector/MovesCollector.h"
#include "events/movescollector/WMovesCollector.h"
#include "foundation/CooldownManager.h"
#include "foundation/ObjectUtilities.h"
#include "foundation/Outside.h"
#include "session/FieldEvents.h"
#include "shell/Feature.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"

template struct Registered<MovesCollectorButton>;

void MovesCollectorButton::Describe(Fields& f) {
  f("icon", icon)("cooldownText", cooldownText)("progressSlider", progressSlider);
  f.Operation<&MovesCollectorButton::OnButtonClick>("OnButtonClick", this);
}

void MovesCollectorButton::OnFirstFrame() {
  // Repeated, because midnight and claims change the state without telling the button.
  Repeat(this, 1, 1, [this] { UpdateView(); }).RealTime();
}

// Green and restless while something waits to be claimed.
void MovesCollectorButton::UpdateView() {
  MovesCollector::Instance().CheckResetCondition();  // Friday may begin at home
  // Shut hides the button, while Locked leaves it in view in grey.
  const EventGate gate = RemoteEvents().GateOf(RemoteEvent::MovesCollector, MovesCollector::UNLOCK_LEVEL,
                                               MovesCollector::Instance().IsAnyEventAvailable());
  const bool isNormal = LevelData::Instance()->IsNormal();
  object->SetActive(isNormal && gate != EventGate::Shut && !MovesCollector::Instance().IsAllClaimed());
  if (!object->IsActive()) return;
  gate == EventGate::Locked ? Utilities::AddGrayScaleToAllChild(object) : Utilities::RemoveGrayScaleToAllChild(object);
  const bool isDue = MovesCollector::Instance().ShouldShowWindow();
  cooldownText->object->Parent()->Get<Image>()->sprite = Sprite::Find(isDue ? "green_bg" : "text_bg");
  // A reached target short of the last still shows the countdown, since more moves can be won
  // until midnight.
  cooldownText->SetText(
      isDue && MovesCollector::Instance().IsComplete()
          ? outside->translate("complete", "Complete")
          : CooldownManager::GetCooldownTextFromTimeLeft(MovesCollector::GetEndDate() - outside->now()));
  // The tween loops, so a new one starts only when none is running. Otherwise each refresh would
  // add another.
  if (isDue && wobble.Done()) wobble = PunchRotation(icon, 5, 0.8f, 5).Loop(true);
  if (isDue || wobble.Done()) return;
  // Stopping can catch the icon in mid-swing, so its angle is set back.
  wobble.Kill();
  icon->SetLocalRotation(0);
}

void MovesCollectorButton::ProgressBarSetValue(float moves) {
  // The divisor is at least 1, so an empty target list doesn't divide by zero. The percentage is
  // cut, not rounded: 20 of 60 moves show as 33.
  const float share = moves / static_cast<float>(std::max(MovesCollector::Instance().LastTarget(), 1));
  progressSlider->SetValue(share);
  progressSlider->object->GetBelow<Text>()->SetText(std::to_string(static_cast<int>(share * 100)) + "/100 %");
}

Routine<> MovesCollectorButton::AnimateProgress() {
  // Taken and zeroed in one step, so the same win isn't played twice.
  const int added = std::exchange(MovesCollector::Instance().movesLeft, 0);
  if (added <= 0) co_return;
  const auto now = static_cast<float>(MovesCollector::Instance().currentMovesCount());
  // With 50 moves now and 12 of them new, the bar runs from 38 to 50.
  ProgressBarSetValue(now - static_cast<float>(added));
  progressSlider->object->SetActive(true);
  SceneObject* label = cooldownText->object->Parent()->Parent();
  label->SetActive(false);
  co_await Seconds(0.3f);
  co_await TweenValue(this, now - static_cast<float>(added), now, 1,
                      [this](float moves) { ProgressBarSetValue(moves); });
  co_await Seconds(0.5f);
  progressSlider->object->SetActive(false);
  label->SetActive(true);
}

void MovesCollectorButton::OnButtonClick() {
  if (!MovesCollector::Instance().IsOpen())
    return Tooltips().ShowTooltip(outside->translate("moves_collector_title", "Moves Collector"),
                                  RemoteEventManager::UnlockText(MovesCollector::UNLOCK_LEVEL),
                                  object->Position() - Vector2{1.4f, 0}, TooltipArrow::LEFT, 350, 0);
  EventPanel::Instance().TweenOutItem();
  BoosterShop().TweenOutBoosterShop();
  // With true, closing this window in the home scene leads on to the head start window.
  const auto open = [] { Windows().ShowWindow("Decor/WMovesCollector", WMovesCollectorData{true}); };
  // A window that is already open has to close first, and the new one opens from its callback.
  Windows().CurrentActiveWindow() ? Windows().CloseActiveWindow(true, open) : open();
}

// --- The won level: the basket fills, and what it gives has to be claimed before the player goes on

static Routine<> ShowWin() {
  // Without new moves or a waiting reward the panel isn't brought in at all.
  if (MovesCollector::Instance().movesLeft <= 0 && !MovesCollector::Instance().ShouldShowWindow()) co_return;
  FieldEvents::TakePersonsPlace();
  EventPanel& panel = EventPanel::Instance();
  panel.TweenInItem();
  // The bar lies on the panel, so the filling waits until the panel has slid in.
  co_await Until([] { return !EventPanel::Instance().tweenedOut; });
  for (SceneObject* button : panel.Buttons())
    if (auto* collector = button->Get<MovesCollectorButton>()) co_await collector->AnimateProgress();
  const auto hasWindow = [] { return Windows().CurrentActiveWindow() != nullptr; };
  co_await While(hasWindow);  // the player may have been quicker
  // Asked again, since the player may have opened the window through the button and claimed
  // everything there.
  if (!MovesCollector::Instance().ShouldShowWindow()) co_return;
  Windows().ShowWindow("Decor/WMovesCollector", WMovesCollectorData{});
  co_await While(hasWindow);
}
static const Feature movesCollectorShow("moves collector", {.showWin = &ShowWin});
