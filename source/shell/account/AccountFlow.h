#pragma once

#include <optional>

#include "backend/auth/BackendAuthManager.h"
#include "shell/account/CloudWait.h"

struct PlayerParts;
struct RecordChoice;

// Signs the player in with a provider, and out again. The anonymous account becomes the provider's, and its
// record stays; if the provider's account has a game already, that one's record takes its place, once the player has
// agreed. Whatever fails or ends the game before that record is on the disk leaves all as it was.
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

  void Login(AuthType type, Place place);
  // With the social account, away from the title: another player's game goes on from there.
  void LoginFromHome(Callback<> onLinked = {});
  // Tells once the cloud has all of the record, so that the player can sign out. False: the record is another player's,
  // whom the account never knew, and has to stay here.
  void LogOut(Callback<bool> onReady);
  void OnDestroy() override { StayOutside(); }

  // The account is the player's for good now, with the gift that was promised: also when nobody waits for it any more.
  static void OnAccountLinked();

 private:
  using Entry = BackendAuthManager::Entry;
  void SignInFailed(RequestResult<BackendUser> requestResult);
  void FirstTimeLinkComplete(RequestResult<BackendUser> requestResult);
  void ReadRecord(Entry entry);
  void OnRecordRead(const Entry& entry, const PlayerParts& copy, const Failure& failure);
  void AskFirst(const RecordChoice& choice, Callback<> enter);
  void Enter(const Entry& entry, const PlayerParts& copy, const RecordChoice& choice);
  void StayOutside();
  Routine<> AwaitWrites(Callback<bool> onReady);

  void Wait(float seconds);
  void GiveUp(const Notice& notice, Callback<> onRead = {});
  void Refuse(const Failure& failure, const Notice& otherwise);

  AuthType authType = AuthType::Anonymous;
  Place place;
  std::optional<Admission> admission;  // to an account that the player hasn't entered yet
};
