#pragma once

#include "shell/account/CloudWait.h"

enum class AuthType;
struct BackendUser;
template <class T>
struct RequestResult;

// Signs the player in with a provider, and out again. The anonymous account becomes the provider's, and its
// record stays; if the provider's account has a game already, that one's record takes its place.
//
// The title and the settings share it and say in `Place` what is their own.
class AccountFlow final : public CloudWait {
 public:
  struct Notice {
    const char* titleKey;
    const char* title;
    const char* messageKey;
    const char* message;
  };
  static constexpr Notice noConnection{"dependency_failed", "No connection", "dependency_failed_info",
                                       "Failed connecting to our server"};
  static constexpr Notice loginFailed{"error", "Error", "login_failed", "Login Failed"};
  struct Place {
    float seconds = 30;            // the longest wait for an answer
    Notice failed = noConnection;  // tells the player that the sign-in failed
    Callback<> onLinked;
    Callback<> onRecordTaken;
  };

  void Login(AuthType authType, Place place);
  // Signs out once the cloud has all of the record. False tells that it's another player's, whom the account
  // never knew: it has to stay here.
  void LogOut(Callback<bool> onSignedOut);

 private:
  void SignInComplete(RequestResult<BackendUser> requestResult);
  void FirstTimeLinkComplete(RequestResult<BackendUser> requestResult);
  void FetchSaveData();
  Routine<> SignOut(Callback<bool> onSignedOut);

  void Wait(float seconds);
  void GiveUp(const Notice& notice);

  Place place;
};
