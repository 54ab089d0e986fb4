#pragma once

#include <string>
#include <vector>

#include "backend/auth/BackendUser.h"
#include "backend/auth/Credential.h"
#include "backend/cloud/RequestResult.h"
#include "engine/Callback.h"
#include "engine/Event.h"
#include "engine/Object.h"

struct HttpAnswer;
struct Session;

// What the cloud tells of an account that it lets the player into.
struct Admission {
  BackendUser user;
  std::string secret, token;
  int seconds = 0;  // for which the token holds
};

// This device's session with the cloud's accounts, which `Sessions` keeps.
class AccountClient final : public Object {
 public:
  // The session counts for the cloud that the player calls `realm`; its address may change, and so may its key, which
  // only the game's own has (Cloud.h).
  AccountClient(std::string address, std::string realm, std::string key);

  // None when nobody is signed in.
  const BackendUser* CurrentUser() const { return isSignedIn ? &user : nullptr; }
  // The account was made by this device, and its record in the cloud is still empty.
  bool IsNew() const { return isSignedIn && isNew; }
  void OnFilled();
  Event<> StateChanged;  // who is signed in, or by which providers they can be
  Event<> TokenChanged;
  Event<> Lost;  // the cloud knows the account no more; nobody is signed in now

  using OnUser = Callback<RequestResult<BackendUser>>;
  // Always as somebody new.
  void SignInAnonymously(OnUser onDone);
  // As whom the player was here by another address of this cloud; else as somebody new, if they may be.
  void Begin(bool mayBeNew);
  // A second request would make a second account.
  bool IsSigningIn() const { return asking > 0; }
  // To an older account: who was signed in before still is. The account's record is read first, then the player enters
  // it, and once the record is on the disk the session is kept. Whatever ends this on the way leads back.
  void SignIn(const Credential& credential, Callback<RequestResult<Admission>> onDone);
  void Enter(const Admission& admission);
  void Keep() const;
  // Who stays outside gives the new session back: an account has room for few, and the others' would go.
  void Decline(const Admission& admission) const { End(admission.secret); }
  void SignInUsingEmail(const std::string& email, const std::string& password, OnUser onDone);
  // `isTaken` tells that the credential belongs to another player. Without an answer it's asked once more.
  using OnLink = Callback<RequestResult<BackendUser>, bool>;
  void Link(const Credential& credential, OnLink onDone, bool isAgain = false);
  void SignOut();

  // The user's token, at once if it still holds, else once it was renewed. Without a user it's empty.
  void WithToken(Callback<std::string, Failure> use);
  // The cloud doesn't take this token any more, as after the device has slept: the next use renews it.
  void OnRefused(const std::string& refused);
  // The next request gets a new one.
  void DropToken() { token.clear(); }

 private:
  std::string AddressFor(const std::string& act) const;
  void Ask(const char* act, const std::string& body, bool makesNew, OnUser onDone);
  void Refuse(const HttpAnswer& answer, const OnUser& onDone) const;
  // Takes over what the cloud tells of the account; a failure when the answer holds none.
  Failure Take(const HttpAnswer& answer);
  void Take(const Admission& admission);
  void Take(const Session& session);
  void GoOnWith(const Session& session);
  void OnRenewed(const HttpAnswer& answer);
  void End(const std::string& secret) const;
  void Forget();

  const std::string address;
  std::string realm;
  const std::string key;
  int asking = 0;  // for an account
  bool isSignedIn = false;
  bool isNew = false;
  BackendUser user;
  std::string secret, token;
  double tokenEnd = 0;  // by the run's clock
  bool isRenewing = false;
  std::vector<Callback<std::string, Failure>> waiting;
};
