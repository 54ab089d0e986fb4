/*
 * Turns what the ad service reports into the state of two slots and into the three events about a
 * rewarded ad. The service knows only unit names, so each report is led back to its slot by Find.
 * Nothing is loaded until ConsentFlowCompleted fills in the units. From then on a slot is loaded
 * again after its ad was hidden or couldn't be displayed, and after a pause when loading failed.
 */
#include "services/AdMediation.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/Preferences.h"
#include "engine/Setup.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "services/AdService.h"
#include "shell/Constants.h"

template struct Registered<AdMediation>;

void AdMediation::OnCreate() {
  AdService& service = *AdService::Instance();
  service.loaded.Add(this, &AdMediation::OnLoaded);
  service.loadFailed.Add(this, &AdMediation::OnLoadFailed);
  service.displayFailed.Add(this, &AdMediation::OnDisplayFailed);
  service.hidden.Add(this, &AdMediation::OnHidden);
  service.rewardReceived.Add(this, &AdMediation::OnRewardReceived);
}

// --- Consent

void AdMediation::RequireConsentOptIn(Callback<> onRequired, Callback<> notRequired) {
  if (Setup::Text("ads.key").empty()) return notRequired();  // no ads, so nothing to agree to
  // Read before the network starts and kept by value for the callback, which may run after this
  // method has returned.
  const bool wasAsked = Preferences::Has(Constants::PP_LANGUAGE) || Preferences::Has(Constants::PP_PASSED_GDPR);
  AdService::Instance()->Initialize({this, [=, this] {
                                       if (!wasAsked) return onRequired();
                                       ConsentFlowCompleted();
                                       notRequired();
                                     }});
}

void AdMediation::SetConsent(bool given) {
  AdService::Instance()->SetUserConsent(given);
  ConsentFlowCompleted();
}

void AdMediation::ConsentFlowCompleted() {
  hasConsent = true;
  // Both units must be known before the first Load, as its answer finds the slot by this name.
  interstitial.unit = Setup::Text("ads.interstitial_unit");
  rewarded.unit = Setup::Text("ads.rewarded_unit");
  Load(interstitial);
  Load(rewarded);
}

// --- The two slots

AdMediation::Slot* AdMediation::Find(const std::string& unit) {
  // The two units must differ: with equal names every report would go to the interstitial.
  return unit == interstitial.unit ? &interstitial : unit == rewarded.unit ? &rewarded : nullptr;
}

void AdMediation::Load(Slot& slot) {
  slot.status = "Loading...";
  AdService::Instance()->Load(slot.unit);
}

// By the server's time the pause between interstitials is kept: without it none may come.
bool AdMediation::IsReady(const Slot& slot) const {
  return AdService::Instance()->IsReady(slot.unit) && (slot.paysReward || outside->isServerTimeKnown());
}

// Whoever asks for a reward waits in silence for its end, so one that isn't there ends at once.
void AdMediation::Show(Slot& slot) {
  slot.status = IsReady(slot) ? "Showing" : "Ad not ready";
  // Cleared for each showing, or a reward from the last ad would hide that this one was closed
  // early.
  slot.wasPaid = false;
  if (IsReady(slot)) return AdService::Instance()->Show(slot.unit, slot.paysReward);
  if (slot.paysReward) RewardedAdFailed();
}

void AdMediation::OnLoaded(std::string unit) {
  Slot& slot = *Find(unit);
  slot.status = "Loaded";
  slot.retryAttempt = 0;
  Log::Debug("[AdMediation] " + std::string(slot.name) + " loaded");
}

// The next try comes after 2, 4, 8 and at last 64 seconds, whatever scene is shown by then.
void AdMediation::OnLoadFailed(std::string unit, int code) {
  Slot& slot = *Find(unit);
  // Counted up first, so the first failure gives 1 << 1 = 2 seconds, and from the sixth on it
  // stays at 64. OnLoaded sets the count back to 0.
  const int delay = 1 << std::min(6, ++slot.retryAttempt);
  slot.status = "Load failed: " + std::to_string(code) + "\nRetrying in " + std::to_string(delay) + "s...";
  Log::Info("[AdMediation] " + std::string(slot.name) + " failed to load with error code: " + std::to_string(code));
  Later(this, static_cast<float>(delay), [this, unit] { Load(*Find(unit)); });
}

void AdMediation::OnDisplayFailed(std::string unit, int code) {
  Slot& slot = *Find(unit);
  Log::Warning("[AdMediation] " + std::string(slot.name) +
               " failed to display with error code: " + std::to_string(code));
  Load(slot);
  if (slot.paysReward) RewardedAdFailed();
}

void AdMediation::OnHidden(std::string unit) {
  Slot& slot = *Find(unit);
  Log::Debug("[AdMediation] " + std::string(slot.name) + " dismissed");
  Load(slot);
  // Relies on the reward being reported before the ad is hidden. A paid ad has then raised
  // RewardedAdComplete already and mustn't count as declined as well.
  if (slot.paysReward && !slot.wasPaid) RewardedAdDeclined();
}

void AdMediation::OnRewardReceived(std::string unit) {
  Log::Debug("[AdMediation] Rewarded ad received reward");
  Find(unit)->wasPaid = true;
  RewardedAdComplete();
}
