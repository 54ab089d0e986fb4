#pragma once

#include <memory>
#include <string>

#include "backend/auth/AccountClient.h"
#include "backend/auth/BackendProviderManager.h"
#include "engine/RunState.h"

// Who the player is for the cloud. Everybody begins with an anonymous account. An account of a provider
// can be linked to it; if that belongs to another player already, this signs in there instead.
class BackendAuthManager final : public Object {
 public:
  using OnUser = AccountClient::OnUser;

  // Of the class, so that others can listen before there is an instance.
  static RunState<Event<>> SignedIn;  // as another user than before
  static RunState<Event<>> SignedOut;
  static RunState<Event<>> Linked;  // a provider now signs in to the player's account, too: also told when that's late

  void Init(BackendProviderManager* providers, const std::string& address, const std::string& realm,
            const std::string& key);
  void Destroy();

  // What every sign-in button calls: signs in, or links if an anonymous user is signed in. Who wants to read an older
  // account's record first says so with `beforeEntry`, and calls Enter.
  struct Entry {
    Admission admission;
    Credential credential;
  };
  void CallSignIn(AuthType type, OnUser signInCallback, OnUser linkCallback = {}, Callback<Entry> beforeEntry = {});
  void Enter(const Entry& entry);
  void SignInAnonymously(OnUser callback);
  // Without a question: the device's account, also if it came by another address of this cloud, or else a new one if
  // wished. Does nothing for whoever has signed in or is about to.
  void Begin(bool mayBeNew);
  void SignInWithCredential(AuthType type, OnUser callback = {}, Callback<Entry> beforeEntry = {});
  void SignInWithCredential(const Credential& credential, OnUser callback = {}, Callback<Entry> beforeEntry = {});
  // The first time makes a new account.
  void SignInUsingEmail(const std::string& email, const std::string& password, OnUser callback);
  void LinkWithCredential(const Credential& credential) { LinkWithCredential(credential, {}); }
  void SignOut();

  bool IsLoggedIn() const { return isLoggedIn; }
  bool IsAnonymous() const;
  bool IsUserLinkedTo(AuthType type) const;
  static std::string GetProviderId(AuthType type) { return BackendProviderManager::GetProviderId(type); }
  // The last one who was signed in, also after a sign-out; none before the first.
  const BackendUser* GetBackendUser() const { return hasUser ? &user : nullptr; }

  AccountClient* Client() const { return auth.get(); }

 private:
  void OnStateChanged();
  void OnTokenChanged();
  // Who hears what becomes of a link. It goes along with the request: the answer may come after a second one has begun.
  struct Listeners {
    OnUser onSignedIn, onLinked;
    Callback<Entry> beforeEntry;
  };
  void LinkWithCredential(AuthType type, const Listeners& listeners);
  void LinkWithCredential(const Credential& credential, const Listeners& listeners);
  void OnLinked(const Credential& credential, const RequestResult<BackendUser>& result, bool isTaken,
                const Listeners& listeners);

  std::unique_ptr<AccountClient> auth;
  BackendUser user;
  bool hasUser = false;
  BackendProviderManager* providerManager = nullptr;
  bool isLoggedIn = false;
};
