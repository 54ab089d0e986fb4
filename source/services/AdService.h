#pragma once

#include <set>
#include <string>

#include "engine/Event.h"
#include "foundation/Singleton.h"

// The ad network's side. None is connected: an ad is a friendly picture of our own, loaded after a
// moment and shown for some seconds. The setting "ads.ready" takes all ads away.
class AdService final : public Singleton<AdService> {
 public:
  void Initialize(Callback<> onReady);
  void SetUserConsent(bool /*given*/) {}

  // Each ad slot has a unit id of its own.
  void Load(const std::string& unit);
  bool IsReady(const std::string& unit) const { return ready.contains(unit); }
  void Show(const std::string& unit, bool paysReward);

  // --- What becomes of an ad, with its unit; failures with a code
  Event<std::string> loaded;
  Event<std::string, int> loadFailed;
  Event<std::string, int> displayFailed;
  Event<std::string> hidden;
  Event<std::string> rewardReceived;

 private:
  void Answer(const std::string& unit);
  std::set<std::string> ready;
};
