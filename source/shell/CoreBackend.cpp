// How the core starts the way to the cloud, and what it does for players who sign in.

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/HeldWrites.h"
#include "cloud/Request.h"
#include "engine/Preferences.h"
#include "engine/Setup.h"
#include "foundation/SaveManager.h"
#include "services/brand/Tavissa.h"
#include "shell/Core.h"
#include "shell/account/AccountFlow.h"
#include "shell/account/AccountRecord.h"
#include "shell/windows/WAccountWarning.h"
#include "social/friends/FriendsManager.h"
#include "social/inbox/Presents.h"

// Nobody waits for it: without a cloud the game goes on offline.
void Core::InitBackend() {
  if (!BackendManager::IsUsed()) return;
  BackendAuthManager::SignedIn->Add(this, &Core::OnUserSignedIn);
  BackendAuthManager::Linked->Add(this, &AccountFlow::OnAccountLinked);
  BackendManager::BackendInitialized->Add(this, &Core::OnBackendInitialized);
  if (!*BackendManager::IsInitialized) BackendManager::Instance()->Init();
  Tavissa::Instance()->Begin();
}

namespace {

// A cloud that lost its file knows nobody. What this device has then goes into a new account, as at first.
void OnAccountLost() {
  BackendAuthManager& auth = *BackendManager::Instance()->Auth;
  if (!auth.GetBackendUser()->IsAnonymous()) SaveManager::playerData().needToShowLoginInfo = 3;
  auth.Begin(true);
}

// A new account takes over all that was played before. Managers that start after the sign-in still add to that.
Routine<> FillAccount() {
  co_await Until([] { return *Core::alreadyInit; });
  AccountClient* client = BackendManager::Instance()->Auth->Client();
  if (client->IsNew()) AccountRecord::Adopt({Core::Instance(), [client](Failure) { client->OnFilled(); }});
}

}  // namespace

void Core::OnBackendInitialized(int status) {
  if (status != 0) return;
  BackendManager::Instance()->Auth->Client()->Lost.Add(this, &OnAccountLost);
  OnConnectionChanged(true);
}

// Everybody has an account from the first start on, or else once the cloud answers. Who is still logged in to the
// social network but lost the session is asked first: a guest would begin anew.
void Core::OnConnectionChanged(bool isThere) {
  BackendAuthManager* auth = BackendManager::Instance()->Auth.get();
  if (isThere && auth) auth->Begin(!WAccountWarning::IsDue());
}

// An older account than this device's has a record already: if this one belongs to another, the next Play takes it.
void Core::OnUserSignedIn() {
  followedLink.Stop();
  followedLink = StartRoutine(FollowLink());
  if (BackendManager::Instance()->Auth->Client()->IsNew())
    StartRoutine(FillAccount());
  else if (!HeldWrites::IsEmpty())
    BackendManager::UpdatePendingPlayerData();
}

// --- Links that invite friends or bring a present

static constexpr const char* openedLink = "opened_link";

// On a computer the link with which the game is opened comes as a setting. It counts once, however late the connection:
// nobody opens an invitation twice, so it's kept, also for the next run, until the cloud has heard of it, and a present
// is in the record.
// A new account first gets its record, which would take away the friend that comes by the link.
Routine<> Core::FollowLink() {
  if (!Setup::Text("link").empty()) Preferences::SetText(openedLink, Setup::Text("link"));
  Setup::Set("link", "");
  for (float pause = 30; Preferences::Has(openedLink); pause *= 2) {
    co_await Until([] {
      return *BackendManager::IsOnline && AccountRecord::IsOfUser() &&
             !BackendManager::Instance()->Auth->Client()->IsNew() && HeldWrites::IsEmpty();
    });
    BackendManager::FollowLink(Preferences::GetText(openedLink), {this, &Core::OnDynamicLinkReceived});
    co_await RealSeconds(pause);
  }
}

void Core::OnDynamicLinkReceived(std::string address) {
  const std::string inviter = ParameterOf(address, "invitedby"), gift = ParameterOf(address, "gift");
  if (gift.empty()) return OnInvited(inviter);
  Presents::TakeByLink(gift, {this, [this, inviter](const Failure& failure) {
                                if (!failure || failure.isFinal) OnInvited(inviter);
                              }});
}

void Core::OnInvited(const std::string& inviter) {
  const BackendUser* user = BackendManager::User();
  if (!user) return;
  if (inviter.empty() || inviter == user->UserId) return Preferences::Delete(openedLink);
  BackendManager::UpdateFriends(inviter, {this, [this](const Failure& failure) {
                                            if (!failure || failure.isFinal) Preferences::Delete(openedLink);
                                            if (!failure && friendsManager) friendsManager->FetchFriendsAndListen();
                                          }});
}
