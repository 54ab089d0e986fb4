// How the title scene signs players in and finds out whose record counts.

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/title/TitleSceneController.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

namespace {

void TellOfFailure() {
  Core::Instance()->windowManager->ShowInfo(
      {.title = outside->translate("dependency_failed", "No connection"),
       .message = outside->translate("dependency_failed_info", "Failed connecting to our server")});
}

}  // namespace

void TitleSceneController::Login(AuthType authType) {
  BackendAuthManager* auth = BackendManager::Instance()->Auth.get();
  if (!auth) return TellOfFailure();
  ShowLoading(outside->translate("retrieving_your_data", "Retrieving your data"));
  auth->CallSignIn(authType, {this, &TitleSceneController::SignInComplete},
                   {this, &TitleSceneController::FirstTimeLinkComplete});
}

void TitleSceneController::SignInComplete(RequestResult<BackendUser> requestResult) {
  if (requestResult.isCancelled) return CloseLoading();
  if (requestResult.exceptions) return CloseLoading([] { TellOfFailure(); });
  UpdateLoginProviderButton();
  FetchSaveData();
}

void TitleSceneController::FirstTimeLinkComplete(RequestResult<BackendUser> requestResult) {
  if (requestResult.isCancelled) return CloseLoading();
  if (requestResult.exceptions) return CloseLoading([] { TellOfFailure(); });
  UpdateLoginProviderButton();
  CloseLoading({this, &TitleSceneController::CheckAndLoadDecor});
}

void TitleSceneController::FetchSaveData() { CheckShouldSyncData(); }

void TitleSceneController::CheckShouldSyncData() { CloseLoading(); }

Routine<> TitleSceneController::LoadData(Callback<> OnComplete) {
  OnComplete();
  co_return;
}
