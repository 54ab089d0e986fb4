/*
 * Shows a button with a countdown and hides it again when the time is over, with a pulsing icon
 * once it is enabled.
 */
#include "economy/offers/OfferButton.h"

#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "shell/widgets/Countdown.h"

void OfferButton::Describe(Fields& f) {
  f("timerText", timerText);
  f.Operation<&OfferButton::OnClick>("OnClick", this);
}

// Draws attention three times, then rests.
void OfferButton::OnEnable() {
  pulse = TweenScale(object->FindBelow("Icon"), 1.1f, 0.45f).Delay(1).Ease(Ease::InOutSine).Loop(true, 6);
}
void OfferButton::OnDisable() {
  pulse.Kill();
  // A pulse cut short can leave the icon anywhere between 1 and 1.1 of its size.
  object->FindBelow("Icon")->SetLocalScale(1);
}

void OfferButton::ShowFor(std::function<double()> timeLeft) {
  object->SetActive(true);
  Countdown::On(*timerText).Show(std::move(timeLeft), {this, &OfferButton::OnEnded});
}

void OfferButton::Hide() {
  Countdown::On(*timerText).Stop();
  object->SetActive(false);
}
