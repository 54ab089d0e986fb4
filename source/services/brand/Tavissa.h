#pragma once

#include <string>
#include <vector>

#include "engine/Fields.h"
#include "foundation/Singleton.h"

// How often something of a brand was looked at, used, obtained, bought or shown, and for how long.
struct TavissaItem {
  std::string name;
  int looks = 0, threshLooks = 0, purchases = 0, uses = 0, obtains = 0, adViews = 0, auctionsRun = 0;
  int lookTime = -1, useTime = -1;  // when an open look or use began, by the game's clock
  int totalLookTime = 0, totalUseTime = 0;
  void Describe(Fields& f);

  bool HasChanged() const { return looks || uses || obtains || purchases || adViews; }
  void EndLook(int now);
  void EndUse(int now);
  void Subtract(const TavissaItem& sent);
};

// Counts for the brands whose pages the game leads to, and tells them to their service: every two minutes, and when the
// window is hidden. What wasn't delivered stays in a file for the next time. Without a service of its own, which the
// setting "cloud.TavissaAPI" names by a whole address, the counts end in this machine's log. None of this happens before
// the player agreed to the use of data.
class Tavissa final : public Singleton<Tavissa> {
 public:
  // Once the service's address is known. Asks for the day's links.
  void Begin();
  void OnPause(bool paused) override;
  void OnQuit() override { Save(); }

  // Categories: looks, uses, purchases, obtains, viewAd, auction.
  void Track(const std::string& itemName, const std::string& category);
  void Untrack(const std::string& itemName, const std::string& category);
  // Of the brands' pages for today; none until the service has answered.
  const std::vector<std::string>& GetClickthroughLinks() const { return links; }

  // --- Who is counted. Whoever doesn't want to be tracked keeps the name that they had.
  void SetUserID(const std::string& userID);
  void SetTrackingPreference(int allowed) { allowTracking = allowed != 0; }

  void SendData();
  const std::vector<TavissaItem>& Items() const { return items; }

 private:
  TavissaItem* Find(const std::string& name);
  void UpdateTime();
  Routine<> LookUpLocation();
  void Upload(bool asForm);
  void OnDelivered(std::vector<TavissaItem> sent, int sentTime);
  void Load();
  void Save();

  std::vector<TavissaItem> items;
  std::vector<std::string> links;
  std::string uid;
  std::string location;  // as the lookup answered
  bool allowTracking = true;
  int totalTime = 0, prevSetTime = 0;  // seconds of play that weren't told yet
  bool hasBegun = false, isSendingData = false, sameSession = false, isNewPlayer = true;
};
