// How the settings connect an account that keeps the game safe, and leave it again.

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "economy/offers/CashbackOffer.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "events/FortuneWheel.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WSettings.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"

void WSettings::LoginOrLinkAccount(AuthType authType) {
  loadingWindow = Core::Instance()->windowManager->ShowLoading(outside->translate("loading_txt", "Loading..."));
  const BackendAuthManager::OnUser onDone{this, [this](RequestResult<BackendUser>) {
                                            loadingWindow->object->Get<WindowController>()->Close();
                                            UpdateLoginProviderButton();
                                          }};
  BackendManager::Instance()->Auth->CallSignIn(authType, onDone, onDone);
}

void WSettings::LogOut() {
  const PlayerData& player = SaveManager::playerData();
  BackendManager::UpdatePlayerDataRaw(
      {&player.privateData, &player.publicData, &player.socialData},
      {this, [](Failure failure) {
         if (failure) {
           Core::Instance()->windowManager->ShowInfo(
               {.title = outside->translate("dependency_failed", "No connection"),
                .message = outside->translate("dependency_failed_info", "Failed connecting to our server")});
           return;
         }
         BackendManager::Instance()->Auth->SignOut();
         ResetGame([] { Core::Instance()->LoadScene(SceneID::TitleScene); });
       }});
}

void WSettings::ResetGame(Callback<> OnComplete) {
  const PlayerData old = SaveManager::playerData();
  SaveManager::DeleteSaveGame();
  PlayerData& player = SaveManager::playerData();
  player.muteMusic = old.muteMusic;
  player.muteSound = old.muteSound;
  player.isWindowed = old.isWindowed;
  player.disableCustomCursor = old.disableCustomCursor;
  player.freeDecorDownloadIdDict = old.freeDecorDownloadIdDict;
  player.freeDecorLatestUpdateTimeStamp = old.freeDecorLatestUpdateTimeStamp;
  player.privateData.gameVersion = Device::Version();
  SaveManager::SaveGame();
  FortuneWheel::Instance().GenerateNewRewards();
  CashbackOffer::Instance().Init();
  BackendManager::Instance()->Auth->SignInAnonymously({Core::Instance(), [OnComplete](RequestResult<BackendUser>) {
                                                         Log::Info("WSettings Linked Anonymous!");
                                                         OnComplete();
                                                       }});
}
