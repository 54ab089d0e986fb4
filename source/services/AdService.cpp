/*
 * Answers a Load after a short delay, through loaded or loadFailed, and keeps the unit in the
 * ready set until Show takes it out; the callbacks of the opened picture then become
 * rewardReceived and hidden.
 */
#include "services/AdService.h"

#include "engine/Classes.h"
#include "engine/Setup.h"
#include "engine/Tween.h"
#include "services/AdPlaceholder.h"

template struct Registered<AdService>;

namespace {

constexpr float loadingTime = 0.2f;
constexpr int noAd = 204, noPicture = 500;

}  // namespace

void AdService::Initialize(Callback<> onReady) {
  Later(this, 0, [onReady] { onReady(); });
}

void AdService::Load(const std::string& unit) {
  Later(this, loadingTime, [this, unit] { Answer(unit); });
}

void AdService::Answer(const std::string& unit) {
  if (!Setup::IsOn("ads.ready")) return loadFailed(unit, noAd);
  ready.insert(unit);
  loaded(unit);
}

void AdService::Show(const std::string& unit, bool paysReward) {
  // Taken out before the picture opens, so a failed display uses the ad up too.
  ready.erase(unit);
  AdPlaceholder* ad = AdPlaceholder::Open(paysReward);
  if (!ad) return displayFailed(unit, noPicture);
  ad->watched = {this, [this, unit] { rewardReceived(unit); }};
  ad->closed = {this, [this, unit] { hidden(unit); }};
}
