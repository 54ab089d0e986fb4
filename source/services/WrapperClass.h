#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/RunState.h"
#include "services/Ads.h"

class Component;

// The one door to advertisements and reports: who may see an ad when, what becomes of a watched one,
// and which services hear of an event.
class WrapperClass {
 public:
  // Ads over the whole screen begin at these levels.
  static constexpr int ADS_ORGANIC_STARTING_LEVEL = 10;
  static constexpr int ADS_NONORGANIC_STARTING_LEVEL = 1;

  static void Init();
  // The player agreed to the use of data.
  static void SetConsent(bool value);

  // Nothing is reported while developers play. Nearly all goes to the attribution service, too.
  static void LogEvent(std::string_view eventName, const std::map<std::string, std::string>& eventData = {},
                       bool passToAttribution = true);

  // Whether the place may offer an ad now: each has a number of them a day.
  static bool IsAdReady(AdsID id, AdsTarget target = AdsTarget::None);
  static int AdsAvailableCount(AdsTarget target);
  static void ShowAd(AdsID id, AdsTarget target = AdsTarget::None);
  // Shows a rewarded one to who says yes to it.
  static void OfferAd(AdsTarget target, const std::string& title, const std::string& question, Component* asker,
                      Callback<> onGranted);
  // What a watched ad gives, once. Whoever shows one sets it first, bound to something that lives on.
  static void SetOnRewardGranted(Callback<> onGranted);
  // The player bought a time, or all time, without ads.
  static bool NoAdsStatus();

  static RunState<bool> disableAllAds;
  static RunState<bool> isWatchingAds;

 private:
  static void Listen();
};
