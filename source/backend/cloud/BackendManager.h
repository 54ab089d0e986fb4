#pragma once

#include <map>
#include <string>

#include "foundation/CloudValue.h"
#include "backend/cloud/Failure.h"
#include "engine/Callback.h"
#include "engine/RunState.h"
#include "foundation/Singleton.h"

struct BackendUser;

// The way to the cloud. There is none yet: it never starts, so callers take their offline roads.
//
// The static operations may be called at any time, also while the game ends: whoever changes the
// player's record needn't ask first whether there is a cloud.
class BackendManager final : public Singleton<BackendManager> {
 public:
  static RunState<bool> IsInitialized;  // the client has started
  static RunState<bool> IsOnline;
  static bool IsAuthLoggedIn();
  // Who is signed in, or none.
  static const BackendUser* User();
  // The signed-in player's id; empty also while the server's time isn't known.
  static std::string TryGetBackendUserId();

  // --- The player's record. What can't be sent now is kept and sent later; without `force` that is
  // also what changes while a dialogue shows. Before the client has started nobody is called back.
  // All values in one step:
  static void UpdatePlayerData(CloudValues values, Callback<Failure> onComplete = {}, bool force = false,
                               bool updatePrivateLastSaved = true);
  // Each value by itself, as it comes:
  static void UpdatePlayerDataRaw(CloudValues values, Callback<Failure> onComplete = {}, bool force = false,
                                  bool updatePrivateLastSaved = true);
  static void BackupToStorage();

  // --- Any other node, by its whole path. Nothing is kept when it fails.
  static void UpdateData(CloudValues values, Callback<Failure> onComplete = {});
  static void UpdateDataRaw(CloudValues values, Callback<Failure> onComplete = {});

  // --- Waits that can be called off: the action comes after that many seconds of the game, also
  // when the scene has changed.
  std::string SetTimeout(float seconds, Callback<> action);
  void RemoveTimeout(const std::string& id);

  // --- Links that invite friends
  static RunState<std::string> inviteURL;  // the last one, or none
  static void GenerateInvitationURI(Callback<std::string> onComplete);

 private:
  Routine<> RunTimeout(std::string id, float seconds, Callback<> action);

  std::map<std::string, RunningRoutine> timeOutMap;
};
