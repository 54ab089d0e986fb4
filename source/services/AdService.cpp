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
  After(this, 0, [onReady] { onReady(); }).RealTime().Id("global");
}

void AdService::Load(const std::string& unit) {
  After(this, loadingTime, [this, unit] { Answer(unit); }).RealTime().Id("global");
}

void AdService::Answer(const std::string& unit) {
  if (!Setup::IsOn("ads.ready")) return loadFailed(unit, noAd);
  ready.insert(unit);
  loaded(unit);
}

void AdService::Show(const std::string& unit, bool paysReward) {
  ready.erase(unit);
  AdPlaceholder* ad = AdPlaceholder::Open(paysReward);
  if (!ad) return displayFailed(unit, noPicture);
  ad->watched = {this, [this, unit] { rewardReceived(unit); }};
  ad->closed = {this, [this, unit] { hidden(unit); }};
}
