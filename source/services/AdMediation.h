#pragma once

#include <string>

#include "engine/Event.h"
#include "foundation/Singleton.h"

// Keeps one interstitial and one rewarded ad loaded at all times and shows them when the ad gate
// (WrapperClass) asks. Whether the player must first agree to data being used is asked here, too.
class AdMediation final : public Singleton<AdMediation> {
 public:
  void OnCreate() override;

  // Starts the network, then calls exactly one of the two. Who chose a language or agreed on this
  // device before isn't asked again.
  void RequireConsentOptIn(Callback<> onRequired, Callback<> notRequired);
  void SetConsent(bool given);
  // From now on ads are loaded.
  void ConsentFlowCompleted();
  bool HasConsent() const { return hasConsent; }

  bool IsInterstitialAdReady() const { return IsReady(interstitial); }
  bool IsRewardedAdReady() const { return IsReady(rewarded); }
  void ShowInterstitial() { Show(interstitial); }
  void ShowRewardedAd() { Show(rewarded); }

  // --- The end of a rewarded ad: watched, closed before its reward, never shown
  Event<> RewardedAdComplete;
  Event<> RewardedAdDeclined;
  Event<> RewardedAdFailed;

 private:
  struct Slot {
    const char* name;
    bool paysReward;
    std::string unit = {};  // empty until ads may be loaded
    std::string status = {};
    int retryAttempt = 0;
    bool wasPaid = false;
  };

  Slot* Find(const std::string& unit);
  void Load(Slot& slot);
  bool IsReady(const Slot& slot) const;
  void Show(Slot& slot);

  void OnLoaded(std::string unit);
  void OnLoadFailed(std::string unit, int code);
  void OnDisplayFailed(std::string unit, int code);
  void OnHidden(std::string unit);
  void OnRewardReceived(std::string unit);

  bool hasConsent = false;  // given now or in an earlier run
  Slot interstitial{"Interstitial", false};
  Slot rewarded{"Rewarded ad", true};
};
