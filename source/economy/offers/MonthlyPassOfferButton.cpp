/*
 * Shows the pass's button at home while its sale lasts. Listeners are added before the check for a
 * sale, so that one starting there can already reach RenderOffer.
 */
#include "economy/offers/MonthlyPassOfferButton.h"

#include "economy/offers/MonthlyPassOffer.h"
#include "engine/Classes.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

static const Registered<MonthlyPassOfferButton> registered;

// Before the special offers, which don't begin beside the pass.
void MonthlyPassOfferButton::OnCreate() {
  Hide();
  MonthlyPassOffer& offer = MonthlyPassOffer::Instance();
  offer.OnOfferActivated.Add(this, &MonthlyPassOfferButton::RenderOffer);
  offer.OnOfferBought.Add(this, [this] { Hide(); });
  offer.CheckForOfferToActivate();
}

void MonthlyPassOfferButton::RenderOffer() {
  // The countdown's question also switches the sale off once no time is left.
  ShowFor([] { return MonthlyPassOffer::Instance().GetOfferTimeLeft(); });
}

void MonthlyPassOfferButton::OnClick() {
  if (DecorSceneController* home = DecorSceneController::Find()) home->TweenOutAllUI();
  Core::Instance()->windowManager->ShowWindow("Decor/WMonthlyPassOffer");
}
