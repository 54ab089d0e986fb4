/*
 * Slides the buttons of running events in and out, on one panel that is made from its template
 * when first needed. Both directions go through Slide, which moves the panel to its present place,
 * stops the running routine and starts Run. Run takes the buttons one after the other, keeps
 * `tweenedOut` and calls back at the end.
 */
#include "events/EventPanel.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Tween.h"
#include "events/movescollector/MovesCollectorButton.h"
#include "session/FieldAssistant.h"
#include "session/FieldEvents.h"
#include "shell/Core.h"

template struct Registered<EventPanel>;

// On the won level it lies with what other events show there.
static SceneObject* Place() {
  const FieldEvents* field = FieldAssistant::main ? FieldAssistant::main->events.Get() : nullptr;
  if (field) return field->PrizePlace();
  return Core::Instance()->overlayCanvas;
}

EventPanel& EventPanel::Instance() {
  static RunState<Ref<EventPanel>> instance;
  if (!*instance) *instance = Templates::Make("Windows/AllScene/EventPanel", Place())->Get<EventPanel>();
  return **instance;
}

void EventPanel::Describe(Fields& f) { f("buttonList", buttonList); }

void EventPanel::TweenInItem(Callback<> onComplete) { Slide(true, std::move(onComplete)); }
void EventPanel::TweenOutItem(Callback<> onComplete) { Slide(false, std::move(onComplete)); }

void EventPanel::Slide(bool in, Callback<> onComplete) {
  // The place is looked up for each slide, as the panel may have been made before a level brought
  // its own.
  object->SetParent(Place(), SceneObject::Keeping::Local);
  object->PutLast();
  sliding.Stop();
  sliding = StartRoutine(Run(in, std::move(onComplete)));
}

Routine<> EventPanel::Run(bool in, Callback<> onComplete) {
  constexpr float hidden = 520;
  // Falls before the first button moves in and rises only after the last has left, so it is true
  // only while the panel is wholly away.
  if (in) tweenedOut = false;
  for (const Ref<SceneObject>& button : buttonList) {
    if (in) button->Get<EventPanelButton>()->UpdateView();
    Tweens::Kill(button);
    // Buttons start 0.2 seconds apart. With three, the last starts at 0.4 and, sliding in for 0.4,
    // arrives at 0.8, just when the wait after the loop ends and `onComplete` is called.
    TweenAnchoredX(button, in ? 0 : hidden, in ? 0.4f : 0.2f).Ease(in ? Ease::OutBack : Ease::InBack).RealTime();
    co_await RealSeconds(0.2f);
  }
  co_await RealSeconds(0.2f);
  if (!in) tweenedOut = true;
  onComplete();
}

void EventPanel::PressMovesCollector() const {
  for (const Ref<SceneObject>& button : buttonList)
    if (auto* collector = button->Get<MovesCollectorButton>()) collector->OnButtonClick();
}
