#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "services/Ads.h"

// The one door to advertisements and reports. No service stands behind it yet: no ad is ever ready,
// and reports go to the log.
class WrapperClass {
 public:
  static void Init() {}
  static void LogEvent(std::string_view eventName, const std::map<std::string, std::string>& eventData = {},
                       bool toAttribution = false);

  static bool IsAdReady(AdsID, AdsTarget = AdsTarget::None) { return false; }
  static void ShowAd(AdsID, AdsTarget = AdsTarget::None) {}
  // What a watched ad gives; whoever shows one sets it first.
  static void SetOnRewardGranted(Callback<>) {}
  // The player bought a time, or all time, without ads.
  static bool NoAdsStatus();
};
