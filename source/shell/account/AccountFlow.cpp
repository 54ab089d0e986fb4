#include "shell/account/AccountFlow.h"

#include <utility>

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/HeldWrites.h"
#include "engine/Classes.h"
#include "engine/Log.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/account/AccountRecord.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/inbox/MailManager.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<AccountFlow>;

namespace {

using Notice = AccountFlow::Notice;
constexpr Notice noAnswer{"timeout", "Timeout", "request_timeout", "The server doesn't answer"};
constexpr Notice noRecord{"failed", "Failed", "failed_retrieving_data", "Failed retrieving data"};

// Why the cloud refused an account, if that is known.
Notice ReasonOf(const Failure& failure, const Notice& otherwise) {
  switch (failure.errorCode) {
    case 401: return {"error", "Error", "wrong_password", "This name is taken. If it's yours, check the password."};
    case 403: return {"error", "Error", "no_password_yet", "This account has no password yet."};
    case 429: return {"error", "Error", "too_many_passwords", "Too many wrong passwords. Wait a little."};
    default: return otherwise;
  }
}

void Tell(const Notice& notice) {
  Core::Instance()->windowManager->ShowInfo({.title = outside->translate(notice.titleKey, notice.title),
                                             .message = outside->translate(notice.messageKey, notice.message)});
}

bool IsLinkedToSocialNetwork() { return BackendManager::Instance()->Auth->IsUserLinkedTo(AuthType::Facebook); }

void WelcomeSocialAccount() {
  Core::Instance()->mailManager->BeginListenForUserMailChanges();
  BackendManager::SendConnectingSocialGift();
  WrapperClass::LogEvent("FB Account Connected");
  LoyaltyFunctions::TrackAction("FB_ACCOUNT_CONNECTED");
  SaveManager::playerData().needToShowLoginInfo = 1;
}

}  // namespace

void AccountFlow::Wait(float seconds) {
  LimitWait({this, [this] { CloseLoading([] { Tell(noAnswer); }); }}, seconds);
}

void AccountFlow::GiveUp(const Notice& notice) {
  EndWait();
  CloseLoading({Core::Instance(), [notice] { Tell(notice); }});
}

// --- Signing in

void AccountFlow::Login(AuthType authType, Place from) {
  place = std::move(from);
  BackendAuthManager* auth = BackendManager::Instance()->Auth.get();
  if (!auth) return Tell(place.failed);
  ShowLoading(outside->translate("retrieving_your_data", "Retrieving your data"));
  Wait(place.seconds);
  auth->CallSignIn(authType, {this, &AccountFlow::SignInComplete}, {this, &AccountFlow::FirstTimeLinkComplete});
}

void AccountFlow::FirstTimeLinkComplete(RequestResult<BackendUser> requestResult) {
  if (timeOut) return;
  EndWait();
  if (requestResult.isCancelled) return CloseLoading();
  if (requestResult.exceptions) return GiveUp(ReasonOf(requestResult.exceptions, noConnection));
  AccountRecord::OnLinked();
  if (IsLinkedToSocialNetwork()) WelcomeSocialAccount();
  SaveManager::SaveGame();
  CloseLoading(place.onLinked);
}

void AccountFlow::SignInComplete(RequestResult<BackendUser> requestResult) {
  if (timeOut) return;
  EndWait();
  if (requestResult.isCancelled) return CloseLoading();
  if (requestResult.exceptions) return GiveUp(ReasonOf(requestResult.exceptions, place.failed));
  FetchSaveData();
}

void AccountFlow::FetchSaveData() {
  Wait(place.seconds);
  BackendManager::FetchPlayerDataFromServer({this, [this](PlayerParts copy, Failure failure) {
                                               if (timeOut) return;
                                               if (!failure) failure = AccountRecord::Settle(copy, true);
                                               for (const std::string& message : failure.messages)
                                                 Log::Warning("[AccountFlow] " + message);
                                               if (failure) return GiveUp(noRecord);
                                               EndWait();
                                               CloseLoading(place.onRecordTaken);
                                             }});
}

// --- Signing out

void AccountFlow::LogOut(Callback<bool> onSignedOut) {
  ShowLoading(outside->translate("loading_txt", "Loading..."));
  Wait(10);
  if (!AccountRecord::IsOfUser()) return void(StartRoutine(SignOut(std::move(onSignedOut))));
  BackendManager::UpdatePendingPlayerData();
  BackendManager::FetchPlayerDataFromServer({this, [this, onSignedOut](PlayerParts copy, Failure failure) {
                                               if (timeOut) return;
                                               if (failure || AccountRecord::Settle(copy, false))
                                                 return GiveUp(noConnection);
                                               StartRoutine(SignOut(onSignedOut));
                                             }});
}

Routine<> AccountFlow::SignOut(Callback<bool> onSignedOut) {
  const bool isInCloud = AccountRecord::IsOfUser();
  co_await Until([this, isInCloud] { return timeOut || !isInCloud || HeldWrites::IsEmpty(); });
  if (timeOut) co_return;
  EndWait();
  BackendManager::Instance()->Auth->SignOut();
  onSignedOut(isInCloud);
}

// --- Told at home

static void ShowNotice() {
  int& notice = SaveManager::playerData().needToShowLoginInfo;
  if (notice <= 0) return;
  const bool wasLinked = std::exchange(notice, 0) == 2;
  SaveManager::SaveGame();
  WindowManager& windows = *Core::Instance()->windowManager;
  wasLinked ? windows.ShowAlreadyLinkedSocialAccountWindow() : windows.ShowLinkedSocialAccountWindow();
}
static const HomePopUp popUp("account", &ShowNotice);
