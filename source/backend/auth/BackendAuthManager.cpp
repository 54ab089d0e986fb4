/*
 * Turns the sign-in buttons' requests into calls on AccountClient, and its single StateChanged
 * into SignedIn, SignedOut and Linked. A credential comes from the provider manager first; then
 * the player signs in with it, or links it to the anonymous account, and a link that is refused as
 * taken becomes a sign-in. Init must run before the other requests, as it makes the client and
 * sets the provider manager. The copy of the user kept here is what the next change is compared
 * with.
 */
#include "backend/auth/BackendAuthManager.h"

#include <algorithm>

#include "engine/EnumNames.h"
#include "engine/Log.h"
#include "services/ReportLog.h"

RunState<Event<>> BackendAuthManager::SignedIn;
RunState<Event<>> BackendAuthManager::SignedOut;
RunState<Event<>> BackendAuthManager::Linked;

namespace {
RequestResult<BackendUser> Refused(const char* why) { return {{}, {{why}}}; }
std::string Name(AuthType type) { return std::string(EnumName(type)); }
}  // namespace

// The client may have restored a session in its constructor, before anyone listened, so
// OnStateChanged is called by hand at the end. It compares with the login state from before, which
// Destroy leaves alone: a second Init that finds no session raises SignedOut.
void BackendAuthManager::Init(BackendProviderManager* providers, const std::string& address, const std::string& realm,
                              const std::string& key) {
  Destroy();
  providerManager = providers;
  auth = std::make_unique<AccountClient>(address, realm, key);
  auth->StateChanged.Add(this, &BackendAuthManager::OnStateChanged);
  auth->TokenChanged.Add(this, &BackendAuthManager::OnTokenChanged);
  OnStateChanged();  // the last run's session
}

void BackendAuthManager::Destroy() { auth.reset(); }

void BackendAuthManager::OnTokenChanged() { Log::Debug("The user's token changed"); }

// Compares the client's user with the copy from last time. Nobody now but somebody before is a
// sign-out; the same id with more providers is a link; another id, or a return after a sign-out,
// is a sign-in. The same user with nothing added raises no event.
void BackendAuthManager::OnStateChanged() {
  const BackendUser* current = auth->CurrentUser();
  Log::Debug("AuthStateChanged");
  const bool wasLoggedIn = isLoggedIn;
  isLoggedIn = current != nullptr;
  if (!current) {
    if (wasLoggedIn) (*SignedOut)();
    return;
  }
  const bool isSame = hasUser && wasLoggedIn && current->UserId == user.UserId;
  const bool isLinked = isSame && current->ProviderData.size() > user.ProviderData.size();
  // Copied before the events, so that listeners who ask for the user get the new one. The
  // references to the old one end here, which is why both comparisons stand above.
  user = *current;
  hasUser = true;
  if (isLinked) {
    // The last provider in the list is taken as the one just added: going from {} to {"google"}
    // remembers "google". This also covers a link that only a later renewal has revealed.
    providerManager->Remember({user.ProviderData.back(), user.DisplayName});
    (*Linked)();
  }
  if (isSame) return;
  Log::Debug("Signed In : " + user.UserId);
  (*SignedIn)();
  ReportLog::Add("analytics", "user_id", {{"id", user.UserId}});
}

// --- Signing in

void BackendAuthManager::CallSignIn(AuthType type, OnUser signInCallback, OnUser linkCallback,
                                    Callback<Entry> beforeEntry) {
  if (!providerManager->SignInSupported(type)) {
    Log::Info("Not supported in this platform! Consider disable this provider sign in button");
    return signInCallback(Refused("Provider not supported"));
  }
  // With nobody signed in this is a plain sign-in. An anonymous user goes on to link, so that the
  // progress made so far stays with the account, and anyone else has to sign out first.
  if (!isLoggedIn) {
    if (type == AuthType::Anonymous) return SignInAnonymously(std::move(signInCallback));
    return SignInWithCredential(type, std::move(signInCallback), std::move(beforeEntry));
  }
  if (!IsAnonymous()) {
    Log::Info("Please logout before connecting to other account!");
    return signInCallback(Refused("Please logout first!"));
  }
  if (type == AuthType::Anonymous) {
    Log::Info("You are currently Anonymous, how could you login Anonymously again??");
    return signInCallback(Refused("Already anonymous"));
  }
  Log::Debug("Will try to link to " + Name(type));
  LinkWithCredential(type, {std::move(signInCallback), std::move(linkCallback), std::move(beforeEntry)});
}

void BackendAuthManager::SignInAnonymously(OnUser callback) { auth->SignInAnonymously(std::move(callback)); }

void BackendAuthManager::Begin(bool mayBeNew) {
  if (!isLoggedIn && !auth->IsSigningIn()) auth->Begin(mayBeNew);
}

// A failure or a cancelled window goes to the callback with its flag, and the cloud isn't asked at
// all.
void BackendAuthManager::SignInWithCredential(AuthType type, OnUser callback, Callback<Entry> beforeEntry) {
  providerManager->GetCredential(type, {this, [this, callback, beforeEntry](RequestResult<Credential> credential) {
                                          if (credential.result)
                                            return SignInWithCredential(*credential.result, callback, beforeEntry);
                                          callback({{}, credential.exceptions, credential.isCancelled});
                                        }});
}

void BackendAuthManager::SignInWithCredential(const Credential& credential, OnUser callback,
                                              Callback<Entry> beforeEntry) {
  // At this point the former user is still signed in, and nothing has been entered or kept.
  const auto enter = [=, this](const RequestResult<Admission>& admission) {
    if (!admission.result) return callback({{}, admission.exceptions});
    const Entry entry{*admission.result, credential};
    if (beforeEntry && !beforeEntry.IsHeard()) return auth->Decline(entry.admission);  // who asked has given up
    // From here the listener has charge: it calls Enter and Keep itself when the record is read,
    // and `callback` isn't called.
    if (beforeEntry) return beforeEntry(entry);
    Enter(entry);
    // Must follow Enter, since Keep writes whatever session the client holds at that moment.
    auth->Keep();
    callback({user, {}});
  };
  auth->SignIn(credential, {this, enter});
}

// The credential is remembered first, because entering raises SignedIn at once, and its listeners
// may ask which account is logged in with the provider.
void BackendAuthManager::Enter(const Entry& entry) {
  providerManager->Remember(entry.credential);
  auth->Enter(entry.admission);
}

void BackendAuthManager::SignInUsingEmail(const std::string& email, const std::string& password, OnUser callback) {
  auth->SignInUsingEmail(email, password,
                         {this, [callback](RequestResult<BackendUser> user) {
                            const char* fault = user.result ? "False" : "True";
                            Log::Info(std::string("Sign In Task : fault=") + fault + "; canceled=False");
                            callback(user);
                          }});
}

// --- Linking

void BackendAuthManager::LinkWithCredential(AuthType type, const Listeners& listeners) {
  providerManager->GetCredential(type, {this, [this, type, listeners](RequestResult<Credential> credential) {
                                          const std::string what = "Link to " + Name(type) + " get credential ";
                                          Log::Info(what + (credential.result ? "is success!" : "failed!"));
                                          if (credential.result)
                                            return LinkWithCredential(*credential.result, listeners);
                                          // The provider's own failure is replaced by a fixed
                                          // text, but whether the player cancelled is carried
                                          // over, so that the caller can tell the two apart.
                                          RequestResult<BackendUser> none =
                                              Refused("Get credential from this provider fail!");
                                          none.isCancelled = credential.isCancelled;
                                          listeners.onLinked(none);
                                        }});
}

void BackendAuthManager::LinkWithCredential(const Credential& credential, const Listeners& listeners) {
  auth->Link(credential, {this, [this, credential, listeners](RequestResult<BackendUser> result, bool isTaken) {
                            OnLinked(credential, result, isTaken, listeners);
                          }});
}

// Exactly one road is taken. A taken credential leads to the sign-in, where onSignedIn or
// beforeEntry hears the outcome and onLinked stays silent; otherwise onLinked gets the result,
// good or bad.
void BackendAuthManager::OnLinked(const Credential& credential, const RequestResult<BackendUser>& result, bool isTaken,
                                  const Listeners& listeners) {
  if (isTaken) {
    Log::Info("Link crendential already in use! Proceed to login.");
    return SignInWithCredential(credential, listeners.onSignedIn, listeners.beforeEntry);
  }
  Log::Info("Link to " + credential.Provider + (result.result ? " success!" : " has exception."));
  listeners.onLinked(result);
}

void BackendAuthManager::SignOut() {
  // The providers come first: IsUserLinkedTo answers only while somebody is logged in, and
  // auth->SignOut ends that through OnStateChanged.
  for (AuthType type : {AuthType::Facebook, AuthType::Apple, AuthType::Google})
    if (IsUserLinkedTo(type)) providerManager->SignOut(type);
  auth->SignOut();
}

// --- Questions

bool BackendAuthManager::IsAnonymous() const { return isLoggedIn && user.IsAnonymous(); }

bool BackendAuthManager::IsUserLinkedTo(AuthType type) const {
  const std::vector<std::string>& linked = user.ProviderData;
  // The copy of the user outlives a sign-out, so its list counts only together with isLoggedIn.
  return isLoggedIn && std::find(linked.begin(), linked.end(), GetProviderId(type)) != linked.end();
}
