// How the settings connect an account that keeps the game safe, and leave it again.

#include <map>
#include <string>
#include <utility>

#include "backend/auth/BackendAuthManager.h"
#include "backend/bundles/DataBundles.h"
#include "backend/bundles/StoredBundle.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "foundation/SaveManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/SceneID.h"
#include "shell/account/AccountFlow.h"
#include "shell/windows/WSettings.h"
#include "shell/windows/WindowManager.h"

namespace {

void LoadTitle() { Core::Instance()->LoadScene(SceneID::TitleScene); }

void BecomeGuest(Callback<> onDone) {
  BackendManager::Instance()->Auth->SignOut();
  BackendManager::Instance()->Auth->SignInAnonymously({Core::Instance(), [onDone](RequestResult<BackendUser>) {
                                                         Log::Debug("WSettings Linked Anonymous!");
                                                         onDone();
                                                       }});
}

}  // namespace

void WSettings::LoginOrLinkAccount(AuthType authType) {
  object->GetOrAdd<AccountFlow>()->Login(authType, {.seconds = 10,
                                                    .failed = AccountFlow::loginFailed,
                                                    .onLinked = {this, &WSettings::OnLinked},
                                                    .onRecordTaken = {this, &WSettings::OnRecordTaken}});
}

void WSettings::OnLinked() {
  // Who is at the title hears of it at home.
  int& notice = SaveManager::playerData().needToShowLoginInfo;
  if (Scenes::ActiveIndex() == SceneID::TitleScene || std::exchange(notice, 0) == 0) return;
  SaveManager::SaveGame();
  Windows().ShowLinkedSocialAccountWindow();
}

// Another player's game goes on from the title.
void WSettings::OnRecordTaken() {
  const BackendAuthManager& auth = *BackendManager::Instance()->Auth;
  if (auth.IsUserLinkedTo(AuthType::Facebook)) SaveManager::playerData().needToShowLoginInfo = 2;
  SaveManager::SaveGame();
  LoadTitle();
}

void WSettings::LogOut() {
  object->GetOrAdd<AccountFlow>()->LogOut([](bool isInCloud) {
    if (isInCloud) return ResetGame([] { LoadTitle(); });
    BecomeGuest([] { LoadTitle(); });
  });
}

// What was chosen for this device, its language with the fonts for it, doesn't leave with the player.
static std::map<std::string, std::string> PreferencesOfDevice() {
  std::map<std::string, std::string> kept;
  for (const std::string& key :
       {std::string(Constants::PP_LANGUAGE), std::string(Constants::PP_BOARD_LANGUAGE),
        std::string(Constants::PP_PASSED_GDPR), DataBundles::Fonts().addressKey, DataBundles::Fonts().hashKey})
    if (Preferences::Has(key)) kept[key] = Preferences::GetText(key);
  return kept;
}

void WSettings::ResetGame(Callback<> OnComplete) {
  const PlayerData old = SaveManager::playerData();
  const auto preferences = PreferencesOfDevice();
  if (!SaveManager::DeleteSaveGame()) return OnComplete();
  for (const auto& [key, value] : preferences) Preferences::SetText(key, value);
  PlayerData& player = SaveManager::playerData();
  player.muteMusic = old.muteMusic;
  player.muteSound = old.muteSound;
  player.isWindowed = old.isWindowed;
  player.disableCustomCursor = old.disableCustomCursor;
  player.currentLanguage = old.currentLanguage;
  player.recordedOrders = old.recordedOrders;
  player.claims = old.claims;
  player.device = old.device;
  player.freeDecorDownloadIdDict = old.freeDecorDownloadIdDict;
  player.freeDecorLatestUpdateTimeStamp = old.freeDecorLatestUpdateTimeStamp;
  player.privateData.gameVersion = Device::Version();
  player.privateData.onboardingCheck.push_back(Constants::COMPLETE_ONBOARDING);  // who logs out is no newcomer
  // The session ends last: whatever breaks off before leads back into the account, and Play brings its game. Else the
  // next guest would have it.
  SaveManager::SaveGameAndTell(
      {Core::Instance(), [OnComplete](bool isSaved) { isSaved ? BecomeGuest(OnComplete) : OnComplete(); }});
  Feature::Tell(&Feature::Moments::onRecordReplaced);
  Core::Instance()->ReAddAllInternetRequiredManagers();
}
