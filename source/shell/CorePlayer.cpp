// What the core knows of the kind of player.

#include <algorithm>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "backend/config/GameConfig.h"
#include "backend/http/HttpRequest.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/Setup.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/windows/WProviderAccount.h"

// Who has chosen no face shows that of the social account.
void Core::GetProfileSprite(const std::string& profileFaceName, const std::string& socialId,
                            Callback<const Sprite*, std::string> onComplete) const {
  // A face name equal to the social id also stands for the account's picture. Without a social id
  // the name goes to WindowSprite, even when it is empty.
  const bool isSocial = !socialId.empty() && (profileFaceName.empty() || profileFaceName == socialId);
  const Sprite* picture = isSocial ? WProviderAccount::PictureOf(socialId) : WindowSprite(profileFaceName);
  if (picture) return onComplete(picture, "");
  // The callback has run exactly once by the time this method returns. A missing picture gives the
  // placeholder, and only a missing social account gives an error text with it.
  onComplete(PictureOf("image_placeholder"), isSocial ? "There is no account " + socialId : "");
}

// The first rule that applies decides: the testers' switch, then money spent, then the kind of
// player. Without a payment an organic player counts as a spender for 14 days from the first one
// played, any other for as long as the second room is locked.
bool Core::IsSpenderBaseOnStatus() const {
  const PlayerData& player = SaveManager::playerData();
  if (Settings::Get().cheatActivate) return Settings::Get().forceSpender;
  if (player.privateData.moneySpent > 0) return true;
  if (organicPlayer) return outside->now() < player.publicData.firstDayPlayed.AddDays(14);
  // The size is asked first because a list with fewer than two rooms has no entry to read; the
  // second room then counts as locked.
  return player.publicData.roomUnlocked.size() < 2 || !player.publicData.roomUnlocked[1];
}

bool Core::IsPremiumUser() const {
  constexpr double days = 31, day = 24 * 60 * 60;  // the last one counts whole
  return std::ranges::any_of(SaveManager::privateData().purchasedIAPs, [](const IAPPurchaseData& purchase) {
    // The limit is 31 * 86,400 = 2,678,400 seconds: a pass bought one second less than that ago
    // counts, one bought exactly that long ago doesn't. One purchase within the limit is enough,
    // so older ones may stay in the list.
    return purchase.id == "monthly_pass" && outside->now() - purchase.purchaseDate < days * day;
  });
}

bool Core::AlreadyCompleteOnboarding() const {
  const PlayerData& player = SaveManager::playerData();
  const std::vector<std::string>& passed = player.privateData.onboardingCheck;
  // Either sign is enough: a record at level 2 or above counts even if the last step was never
  // noted in it.
  return player.publicData.currentLevelPlayed >= 2 ||
         std::find(passed.begin(), passed.end(), Constants::COMPLETE_ONBOARDING) != passed.end();
}

// Names hold anything that players type: only as values can they not add to the letter's head.
void Core::ReportProblem() const {
  const BackendUser* user = BackendManager::User();
  // Without a user the id line is left out. A commit id shorter than six characters is taken
  // whole.
  const std::string body =
      "Hi!\nWhile playing the game, I found the following bug:\n\n\n\nSincerely,\n" +
      SaveManager::publicData().playerName +
      "\n\n*Please do not write below this line*\n----------------------------------------------\n\n" +
      (user ? "id: " + user->UserId + "\n" : "") + Device::Model() + " " + Device::Name() + "\n" + Device::Platform() +
      " version: " + Device::System() + "\nApp version: " + Device::Version() + "\nBuild-" +
      gameConfig->localBuildConfig.commitID.substr(0, 6) +
      "\n\nInformation we collect:\nWe need to collect information from you to track your issues faster and provide "
      "better experience. Information we collect will not be used for any other commercial purposes, nor will we "
      "transfer it to other companies.\n";
  Device::OpenLink("mailto:" + Setup::Text("publisher.support") +
                   "?subject=" + EscapeForAddress(Device::ProductName()) + "&body=" + EscapeForAddress(body));
  Log::Debug(body);
}
