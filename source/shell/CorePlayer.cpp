// What the core knows of the kind of player.

#include <algorithm>

#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "vaza/rooms/ClientRoomDataRow.h"

void Core::GetProfileSprite(const std::string& profileFaceName, const std::string&,
                            Callback<const Sprite*, std::string> onComplete) const {
  const Sprite* face = WindowSprite(profileFaceName);
  onComplete(face, face ? "" : "There is no face " + profileFaceName);
}

bool Core::IsSpenderBaseOnStatus() const {
  const PlayerData& player = SaveManager::playerData();
  if (Settings::Get().cheatActivate) return Settings::Get().forceSpender;
  if (player.privateData.moneySpent > 0) return true;
  if (organicPlayer) return outside->now() < player.publicData.firstDayPlayed.AddDays(14);
  return player.publicData.roomUnlocked.size() < 2 || !player.publicData.roomUnlocked[1];
}

bool Core::IsPremiumUser() const {
  constexpr double days = 31, day = 24 * 60 * 60;  // the last one counts whole
  const auto& purchases = SaveManager::playerData().privateData.purchasedIAPs;
  const auto pass = std::find_if(purchases.rbegin(), purchases.rend(),
                                 [](const IAPPurchaseData& purchase) { return purchase.id == "monthly_pass"; });
  return pass != purchases.rend() && outside->now() - pass->purchaseDate < days * day;
}

bool Core::AlreadyCompleteOnboarding() const {
  const PlayerData& player = SaveManager::playerData();
  const std::vector<std::string>& passed = player.privateData.onboardingCheck;
  return player.publicData.currentLevelPlayed >= 2 ||
         std::find(passed.begin(), passed.end(), Constants::COMPLETE_ONBOARDING) != passed.end();
}
