#pragma once

#include <string>

#include "backend/auth/BackendUser.h"
#include "backend/auth/Credential.h"
#include "backend/cloud/RequestResult.h"
#include "engine/Callback.h"
#include "engine/Object.h"

// Turns a sign-in with an outside provider into a credential for the cloud. Here every provider is a
// window with a few accounts of this cloud's own, WProviderAccount.
class BackendProviderManager final : public Object {
 public:
  using OnCredential = Callback<RequestResult<Credential>>;

  BackendProviderManager();

  bool SignInSupported(AuthType type) const;
  // Answers exactly once, also when the player cancels. A second request replaces the first.
  void GetCredential(AuthType type, OnCredential onDone);
  // Who is logged in there on this device. To be told once the player plays with that account: its password may be
  // wrong, or they keep the game that they have.
  void Remember(const Credential& credential);
  void SignOut(AuthType type);
  // Who is logged in to the social network on this device, or none.
  std::string SocialId() const;

  // Each frame, once the client has started. Who signed in with Apple before, but has lost the session, is
  // asked to sign in again; an account that Apple no longer knows is forgotten.
  void CallUpdateCallback();
  void CheckCredentialStatusForUserId(const std::string& account);

  static std::string GetProviderId(AuthType type);
  // Safe random text; throws for a length that isn't positive.
  static std::string GenerateRandomString(int length);
  static std::string GenerateSHA256NonceFromRawNonce(const std::string& rawNonce);

 private:
  void Finish(const RequestResult<Credential>& result);

  const std::string rawNonce, nonce;
  bool isAppleChecked = false;
  OnCredential GetCredentialActionCompleted;
};
