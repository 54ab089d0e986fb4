/*
 * Holds one session with the account server: the user, a secret, and a token that the secret
 * renews. Answers pass through AdmissionOf, the Take overloads copy them into the fields, and Keep
 * hands the session to Sessions. Requests whose answer changes the session remember the secret
 * they started with and compare it on return, so a late answer can't overwrite somebody else's
 * session. Callers who need the token queue in WithToken while a single renewal runs, and
 * listeners hear of changes through the three events.
 */
#include "backend/auth/AccountClient.h"

#include <algorithm>
#include <utility>

#include "backend/auth/KnownSession.h"
#include "backend/auth/Sessions.h"
#include "backend/http/HttpClient.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Log.h"

namespace {

constexpr float timeOut = 10;
constexpr float timeOutOfSignIn = 30;  // whoever gives up sooner returns the session that still comes
constexpr double spareSeconds = 60;    // a token may be on its way when it ends
constexpr const char* hasLeft = "the player has signed out meanwhile";

// An account as the cloud tells of it.
struct Account {
  std::string id, name, secret, token;
  std::vector<std::string> providers;
  int seconds = 0;
  void Describe(Fields& f) {
    f("id", id)("name", name)("providers", providers)("secret", secret)("token", token)("seconds", seconds);
  }
};

BackendUser UserOf(const std::string& id, const std::string& name, const std::vector<std::string>& providers) {
  return {id, name, providers};
}

// The checks run from the outside in: a failed request first, then unreadable JSON, then an answer
// without an account id. Each gives an empty result with a failure, so callers need only test
// `result`.
RequestResult<Admission> AdmissionOf(const HttpAnswer& answer) {
  if (const Failure failure = FailureOf(answer)) return {{}, failure};
  Account account;
  if (const std::string error = Json::Read(answer.body, account); !error.empty()) return {{}, {{error}}};
  if (account.id.empty()) return {{}, {{"the answer holds no account"}}};
  return {
      Admission{UserOf(account.id, account.name, account.providers), account.secret, account.token, account.seconds},
      {}};
}

// An empty password leaves its field out altogether, rather than sending an empty text.
std::string ToJson(const Credential& credential) {
  return "{\"provider\":" + Json::Quote(credential.Provider) + ",\"account\":" + Json::Quote(credential.Account) +
         (credential.Password.empty() ? "" : ",\"password\":" + Json::Quote(credential.Password)) + "}";
}

}  // namespace

AccountClient::AccountClient(std::string address, std::string realm, std::string key)
    : address(std::move(address)), realm(std::move(realm)), key(std::move(key)) {
  // The parameter `realm` has been moved from by now, hence the member. A kept session signs the
  // player in without a request, and before anybody can listen to StateChanged.
  if (const std::optional<Session> session = Sessions::Of(this->realm)) Take(*session);
}

// A session carries no token, so the first WithToken after this has to renew one.
void AccountClient::Take(const Session& session) {
  user = UserOf(session.id, session.name, session.providers);
  secret = session.secret;
  isNew = session.isNew;
  isSignedIn = true;
}

void AccountClient::Keep() const {
  if (isSignedIn) Sessions::Keep({realm, user.UserId, user.DisplayName, user.ProviderData, secret, isNew});
}

// --- Signing in and out

std::string AccountClient::AddressFor(const std::string& act) const {
  return address + "/accounts/" + act + (key.empty() ? "" : "?key=" + key);
}

// Shared by the sign-ins that take effect as soon as the answer comes. `asking` is counted up
// before sending and down first thing in the answer, so that IsSigningIn covers the wait and a
// callback may ask again.
void AccountClient::Ask(const char* act, const std::string& body, bool makesNew, OnUser onDone) {
  ++asking;
  HttpClient::Instance()->Send({.address = AddressFor(act), .method = "POST", .body = body, .timeOut = timeOut},
                               {this, [this, makesNew, onDone, asker = secret](const HttpAnswer& answer) {
                                  --asking;
                                  // The secret stands for whoever was signed in when the request
                                  // left, and is empty for nobody. If it has changed, the answer
                                  // must not replace the present session.
                                  if (secret != asker) return Refuse(answer, onDone);
                                  // Set before Take, because Take calls Keep, which writes isNew
                                  // along with the session. A failure puts the old value back.
                                  const bool wasNew = std::exchange(isNew, makesNew);
                                  const Failure failure = Take(answer);
                                  if (failure) isNew = wasNew;
                                  if (!failure) StateChanged();
                                  onDone({failure ? std::nullopt : std::optional(user), failure});
                                }});
}

// Somebody has signed in meanwhile.
void AccountClient::Refuse(const HttpAnswer& answer, const OnUser& onDone) const {
  // The cloud may have opened a session all the same; it is ended there, since this device won't
  // use it.
  if (const auto late = AdmissionOf(answer).result) Decline(*late);
  onDone({{}, {{hasLeft}}});
}

void AccountClient::SignInAnonymously(OnUser onDone) { Ask("new", {}, true, std::move(onDone)); }

// Counts as asking while it searches, so a second Begin is held off by IsSigningIn. A failed
// search makes no account, because the player may have one that just couldn't be looked up.
void AccountClient::Begin(bool mayBeNew) {
  ++asking;
  KnownSession::Find(address, realm, {this, [this, mayBeNew](const std::optional<Session>& known, Failure failure) {
                                        --asking;
                                        if (failure || isSignedIn) return;
                                        if (known) return GoOnWith(*known);
                                        if (mayBeNew) SignInAnonymously({});
                                      }});
}

// The session stays with the address that it had: this one may be a name that leads elsewhere next time, so the cloud
// there proves itself at each start.
void AccountClient::GoOnWith(const Session& session) {
  // Must come before Keep, which files the session under `realm`.
  if (!session.realm.empty()) realm = session.realm;
  Take(session);
  Keep();
  StateChanged();
}

// Written at once, so that the next start doesn't take the account for an empty one.
void AccountClient::OnFilled() {
  isNew = false;
  Keep();
}

// Only fetches the admission: user, secret and token stay as they were until Enter is called with
// it, or Decline gives it back.
void AccountClient::SignIn(const Credential& credential, Callback<RequestResult<Admission>> onDone) {
  ++asking;
  HttpClient::Instance()->Send(
      {.address = AddressFor("signin"), .method = "POST", .body = ToJson(credential), .timeOut = timeOutOfSignIn},
      {this, [this, onDone](const HttpAnswer& answer) {
         --asking;
         onDone(AdmissionOf(answer));
       }});
}

// Changes the session in memory only. Until Keep is called, Sessions still has the former one,
// which the next start would return to.
void AccountClient::Enter(const Admission& admission) {
  isNew = false;
  Take(admission);
  StateChanged();
}

void AccountClient::SignInUsingEmail(const std::string& email, const std::string& password, OnUser onDone) {
  Ask("email", "{\"email\":" + Json::Quote(email) + ",\"password\":" + Json::Quote(password) + "}", false,
      std::move(onDone));
}

void AccountClient::Link(const Credential& credential, OnLink onDone, bool isAgain) {
  DropToken();  // one that has ended would be refused as a wrong password is
  // The renewal's answer goes through Take before this callback runs, so user.ProviderData is
  // fresh here. If a first link succeeded but its answer was lost, the second try finds the
  // provider in the list and reports success without linking again.
  WithToken({this, [this, credential, onDone, isAgain](std::string token, Failure failure) {
               if (failure) return onDone({{}, failure}, false);
               // The new token tells whether only the answer was lost.
               if (std::ranges::count(user.ProviderData, credential.Provider) > 0) return onDone({user, {}}, false);
               HttpClient::Instance()->Send(
                   {.address = AddressFor("link"),
                    .method = "POST",
                    .body = ToJson(credential),
                    .token = token,
                    .timeOut = timeOut},
                   {this, [this, credential, onDone, isAgain, asker = secret](const HttpAnswer& answer) {
                      if (secret != asker) return onDone({{}, {{hasLeft}}}, false);
                      // A filled `error` means that no answer came, so it can't be known whether
                      // the link was made. `isAgain` limits this to one repetition.
                      if (!answer.error.empty() && !isAgain) return Link(credential, onDone, true);
                      const Failure failure = Take(answer);
                      // Status 409 sets `isTaken`, upon which BackendAuthManager signs in with the
                      // same credential instead.
                      onDone({failure ? std::nullopt : std::optional(user), failure}, answer.status == 409);
                    }});
             }});
}

void AccountClient::SignOut() {
  if (!isSignedIn) return;
  // The secret has to be sent before Forget clears it.
  End(secret);
  Sessions::Forget(realm);
  Forget();
}

// Nobody waits for the answer: the device is signed out even if the cloud can't be reached. The
// parameter hides the field of the same name, so that Decline can end a session that was never
// entered.
void AccountClient::End(const std::string& secret) const {
  HttpClient::Instance()->Send(
      {.address = AddressFor("signout"), .method = "POST", .body = "{\"secret\":" + Json::Quote(secret) + "}"}, {});
}

// `user` keeps its old content, but CurrentUser gives none from here on. Callers waiting for a
// renewal aren't dropped: its answer finds another secret and tells them that the player has left.
void AccountClient::Forget() {
  isSignedIn = false;
  secret.clear();
  token.clear();
  StateChanged();
}

// Without an account in the answer the fields stay as they are. StateChanged is raised here only
// for the same user with other providers, for instance when a renewal shows a link made earlier;
// for a new user the caller raises it.
Failure AccountClient::Take(const HttpAnswer& answer) {
  const RequestResult<Admission> admission = AdmissionOf(answer);
  if (!admission.result) return admission.exceptions;
  const BackendUser before = user;
  Take(*admission.result);
  const bool isSame = user.UserId == before.UserId;
  const bool isLinked = isSame && user.ProviderData.size() > before.ProviderData.size();
  if (!isLinked) Keep();  // else AccountFlow::OnAccountLinked does, once the record tells of it, too
  if (isSame && user.ProviderData != before.ProviderData) StateChanged();
  return {};
}

void AccountClient::Take(const Admission& admission) {
  user = admission.user;
  isSignedIn = true;
  // An answer may leave out the secret or the token, and then the present one stays in use.
  if (!admission.secret.empty()) secret = admission.secret;
  if (admission.token.empty()) return;
  token = admission.token;
  // With 3600 seconds the token counts as ended after 3540. With 60 or fewer it has ended already,
  // and the next WithToken renews it.
  tokenEnd = Clock::RealTime() + admission.seconds - spareSeconds;
}

// --- The token

void AccountClient::WithToken(Callback<std::string, Failure> use) {
  // No user is no failure: the caller goes on at once with an empty token.
  if (!isSignedIn) return use({}, {});
  if (!token.empty() && Clock::RealTime() < tokenEnd) return use(token, {});
  waiting.push_back(std::move(use));
  // The first caller sends the request, and later ones only join the queue, so one answer serves
  // them all.
  if (std::exchange(isRenewing, true)) return;
  HttpClient::Instance()->Send({.address = AddressFor("renew"),
                                .method = "POST",
                                .body = "{\"secret\":" + Json::Quote(secret) + "}",
                                .timeOut = timeOut},
                               {this, [this, asker = secret](const HttpAnswer& answer) {
                                  // Cleared before the callbacks run, since one of them may need
                                  // another renewal.
                                  isRenewing = false;
                                  if (secret == asker) return OnRenewed(answer);
                                  for (const auto& use : std::exchange(waiting, {})) use({}, {{hasLeft}});
                                }});
}

void AccountClient::OnRefused(const std::string& refused) {
  // A refusal can arrive after a renewal. Comparing the texts keeps it from discarding the newer
  // token.
  if (refused == token) token.clear();
}

void AccountClient::OnRenewed(const HttpAnswer& answer) {
  const Failure failure = Take(answer);
  if (!failure) TokenChanged();
  // The queue is emptied before the calls, so a callback that asks again joins a new queue instead
  // of changing the one being walked.
  for (const auto& use : std::exchange(waiting, {})) use(failure ? std::string() : token, failure);
  // Only a 401 ends the session; after a time-out or another fault the secret is kept for a later
  // try. One of the callbacks may have signed out already, hence the second test.
  if (failure.errorCode != 401 || !isSignedIn) return;
  Log::Warning("[AccountClient] The cloud doesn't know the account any more");
  Sessions::SetAside(realm);
  Forget();
  Lost();
}
