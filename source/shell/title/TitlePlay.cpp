// The way from the title to the home screen.

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "developer/TestingManager.h"
#include "engine/ClipPlayer.h"
#include "engine/SceneObject.h"
#include "events/RemoteEventManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/Settings.h"
#include "shell/TimeManager.h"
#include "shell/account/AccountRecord.h"
#include "shell/title/TitleSceneController.h"
#include "shell/windows/WChangeName.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

void TitleSceneController::CheckAndLoadDecor() {
  if (!wayHome.Done()) return;
  if (SaveManager::publicData().playerName.empty())
    return void(Windows().ShowWindow("Title/WChangeName", WChangeNameData{{}, true}));
  if (TestingManager::TESTING_BUILD()) return void(Windows().ShowWindow("Decor/WHeadStartBooster"));
  canProceed = animComplete = false;
  RemoteEvents().Init();
  wayHome = StartRoutine(LoadDecorScene());
  SettleAccount();
}

// --- Who plays, and with which record

void TitleSceneController::SettleAccount() {
  const Callback<> proceed{this, &TitleSceneController::Proceed};
  if (Settings::Get().targetPlatform != TargetPlatform::GooglePlay)
    return Core::Instance()->InitAmazonRequiredManagers(proceed);
  BackendAuthManager* auth = BackendManager::Instance()->Auth.get();
  if (!auth) return Proceed();
  LimitWait({this, &TitleSceneController::OnPlayTimeOut}, TIMEOUT_TIME);
  // Who has lost the save, or got back an old one, gets the record from the cloud, also an anonymous player.
  if (auth->IsLoggedIn() && (!auth->IsAnonymous() || !AccountRecord::IsOfUser() || !AccountRecord::IsNewest()))
    return void(StartRoutine(LoadData(proceed)));
  // Nobody needs an account to play, so the new one isn't waited for.
  if (!auth->IsLoggedIn()) auth->Begin(true);
  Proceed();
}

// What comes after the time is up changes nothing: the player has been asked.
void TitleSceneController::Proceed() {
  if (!timeOut) canProceed = true;
}

void TitleSceneController::OnPlayTimeOut() {
  UpdateLoginProviderButton();
  CloseLoading({this, [this] {
                  Windows().ShowInfo(
                      {.title = outside->translate("timeout", "Timeout"),
                       .message = outside->translate("request_timeout", "The server doesn't answer.") + "\n" +
                                  outside->translate("internet_failed_info", "Please retry or continue offline"),
                       .posButtonText = outside->translate("retry", "Retry"),
                       .negButtonText = outside->translate("continue", "Continue"),
                       .posAction = [] { Core::Instance()->LoadScene(SceneID::TitleScene); },
                       .negAction = {this, [this] { canProceed = true; }},
                       .closeableByPressingBack = false});
                }});
}

// --- The way itself

Routine<> TitleSceneController::LoadDecorScene() {
  co_await Until([this] { return canProceed; });
  EndWait();
  LoyaltyFunctions::Initialize();
  UpdateText();
  co_await PrepareRoom();
  CloseLoading();
  co_await EnterHouse();
}

namespace {

void OnHomeLoaded() {
  ServerClock().canUpdateLoginInfoToDB = true;
  Core::Instance()->SetBlockInput(false);
}

}  // namespace

void TitleSceneController::StartManagers() {
  if (!BackendManager::IsUsed()) return;
  if (!*BackendManager::IsOnline || !BackendManager::User()) return Core::Instance()->InitManagersOnceOnline();
  areManagersStarting = true;
  InitManagers({this, [this] { areManagersStarting = false; }});
}

// The house comes closer while the home screen is loaded and the cloud tells what is new there.
Routine<> TitleSceneController::EnterHouse() {
  Core& core = *Core::Instance();
  core.SetBlockInput(true);
  StartManagers();
  uiAnimator->Play("Hide UI Animation");
  co_await While([this] { return uiAnimator->IsPlaying(); });
  uiAnimator->object->SetActive(false);
  const bool isFirstVisit = *DecorSceneController::decorSessionCount == -1;
  if (isFirstVisit && !SaveManager::publicData().socialId.empty()) WrapperClass::LogEvent("FB User");

  core.LoadScene(SceneID::DecorScene, {.canProceed = [self = Ref(this)] { return !self || self->animComplete; },
                                       .then = {&core, &OnHomeLoaded}});
  cameraAnimation->Play("TitleScreenToDecor");
  co_await Seconds(1.25f);
  if (areManagersStarting) ShowLoading(outside->translate("retrieving_your_data", "Retrieving your data"));
  co_await While([this] { return areManagersStarting; });
  CloseLoading();
  animComplete = true;

  // Only a damaged home screen leaves the player here.
  co_await While([&core] { return core.isLoadingScene; });
  core.SetBlockInput(false);
  core.LoadScene(SceneID::TitleScene);
}
