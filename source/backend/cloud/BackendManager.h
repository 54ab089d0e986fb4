#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "backend/cloud/Failure.h"
#include "backend/cloud/PlayerParts.h"
#include "backend/cloud/Snapshot.h"
#include "engine/Callback.h"
#include "engine/DateTime.h"
#include "engine/Event.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "engine/RunState.h"
#include "foundation/CloudValue.h"
#include "foundation/Singleton.h"

class BackendAuthManager;
class BackendDbManager;
class BackendFunctionsManager;
class BackendProviderManager;
class CloudServer;
class FrameWrites;
class RemoteConfigManager;
enum class AuthType;
struct Admission;
struct BackendUser;
struct Friend;
struct Mail;

// The game's one way to its cloud: who is signed in, the mirror of the player's record, and all that
// players share.
//
// The static operations may be called at any time, also while the game ends: whoever changes the
// player's record needn't ask first whether there is a cloud. No write to it is ever lost: it's held in
// the record before it's sent, until the cloud has confirmed it (HeldWrites.h).
class BackendManager final : public Singleton<BackendManager> {
 public:
  BackendManager();
  ~BackendManager() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnQuit() override;

  // --- Start
  // Whether this run has a cloud at all: the setting cloud.address says so.
  static bool IsUsed();
  // 0 tells that all went well, else the client can't start and may be asked again. Does nothing while
  // it starts, and on other stores' builds.
  void Init(Callback<int> onComplete = {});
  static RunState<Event<int>> BackendInitialized;
  static RunState<bool> IsInitialized;  // the client has started
  static RunState<bool> IsDestroying;
  bool HasInitialized() const { return *IsInitialized; }
  bool IsCheckingDependency = false;
  void OnDisabled();

  // --- The connection
  static RunState<bool> IsOnline;
  // Comes once it's known; then ask IsOnline.
  void CheckInternetConnection(Callback<> onComplete);
  // Whether the cloud may still bring this listener of the DB its first value: "not yet" rather than "none". While
  // there is a connection that also holds for 0, which stands for a listener that hasn't been added yet.
  static bool IsAwaited(int listener);

  // --- Who is signed in
  static bool IsAuthLoggedIn();
  // Who is signed in, or none.
  static const BackendUser* User();
  // The signed-in player's id; empty also while the server's time isn't known.
  static std::string TryGetBackendUserId();
  static bool IsProviderSupported(AuthType type);
  // What stands in the way of a request, or nothing.
  static Failure CheckIfCanUpdatedata();

  // --- The player's record. Members of its private and its public part go by themselves with each save
  // (FrameWrites.h). This is for the social part, for callers that need the answer, and with `force` for what can't
  // wait for the end of a dialogue. What can't be sent now is kept and sent later. Before the client has started nobody
  // is called back. All values of a frame go out as one write.
  static void UpdatePlayerData(CloudValues values, Callback<Failure> onComplete = {}, bool force = false);
  // Sends all that is held.
  static void UpdatePendingPlayerData(Callback<Failure> onComplete = {});
  static void ClearPendingData();
  static void FetchPlayerDataFromServer(Callback<PlayerParts, Failure> onComplete);
  // Of an account that the player hasn't entered yet.
  static void FetchPlayerData(const Admission& account, Callback<PlayerParts, Failure> onComplete);
  static void FetchForceLoadFromBackend(Callback<bool, Failure> onComplete);
  static void FetchLastSavedDatePlayerData(Callback<DateTime, Failure> onComplete);
  static void BackupToStorage();
  static void SendConnectingSocialGift();
  static void SendAskLives(const std::vector<std::string>& receivers, const Mail& mail,
                           Callback<Failure> onComplete = {});

  // --- Any other node, by its whole path. Nothing is kept when it fails.
  static void UpdateData(CloudValues values, Callback<Failure> onComplete = {});
  static void UpdateDataRaw(CloudValues values, Callback<Failure> onComplete = {});
  using OnSnapshot = Callback<Snapshot, Failure>;
  static void FetchDataFromRoot(const std::string& path, OnSnapshot onComplete);
  static void FetchTeamData(const std::string& path, OnSnapshot onComplete);
  // "$uid" in the path is the player.
  template <class T>
  static void FetchData(const std::string& path, Callback<T, Failure> onComplete);

  // --- Nodes with a meaning of their own
  template <class T>
  using OnMap = Callback<OrderedMap<std::string, T>, Failure>;
  static void FetchLastUpdateMails(Callback<DateTime, DateTime, Failure> onComplete);  // the operators', the player's
  static void FetchLastUpdateAdminMails(Callback<DateTime, Failure> onComplete);
  static void FetchAdminMailData(OnMap<Mail> onComplete);
  static void FetchReceivedAdminMailData(OnMap<int> onComplete);
  static void FetchUserMailData(OnMap<Mail> onComplete);
  static void FetchFriends(OnMap<Friend> onComplete);
  static void FetchLastUpdateFriendList(Callback<DateTime, Failure> onComplete);
  static void FetchSeasonalData(OnSnapshot onComplete);
  static void FetchSeasonalVersion(OnSnapshot onComplete);
  static void FetchRemoteEventData(OnSnapshot onComplete);
  static void FetchRemoteEventVersion(OnSnapshot onComplete);
  static void FetchRemoteSessionConfiguration(OnSnapshot onComplete);
  static void FetchAnnouncementData(OnSnapshot onComplete);

  // --- Functions of the cloud
  static void UpdateFriends(const std::string& inviteId, Callback<Failure> onComplete = {});
  static void UpdateRank(Callback<std::string, Failure> onComplete = {});
  static void ForceUpdateRank();
  static void ForceUpdateRoomWithBot();
  static void GetAndUpdateFriendsData(const std::vector<std::string>& friendsId,
                                      Callback<Failure, std::string> onComplete);
  static void GetCountry(Callback<Failure, std::string> onComplete);
  // Tells once a day how far the player came.
  static void TryTrackLevelReached();

  // --- Waits that can be called off: the action comes after that many seconds of the game, also
  // when the scene has changed.
  std::string SetTimeout(float seconds, Callback<> action);
  void RemoveTimeout(const std::string& id);
  void ClearTimeout();

  // --- Links that invite friends; empty where nobody could open one
  static RunState<std::string> inviteURL;  // the last one, or none
  static void GenerateInvitationURI(Callback<std::string> onComplete);
  // What a short link stands for: an address with parameters.
  static void FollowLink(const std::string& link, Callback<std::string> onComplete);

  // --- The services, once the client has started
  std::unique_ptr<BackendProviderManager> providerManager;
  std::unique_ptr<BackendAuthManager> Auth;
  std::unique_ptr<BackendDbManager> DB;
  std::unique_ptr<BackendFunctionsManager> Functions;
  std::unique_ptr<RemoteConfigManager> rcManager;
  bool HasOwnCloud() const { return ownCloud != nullptr; }
  // An address in the cloud, from the setting "cloud." + name.
  static std::string Endpoint(const std::string& name);

 private:
  Routine<> RunTimeout(std::string id, float seconds, Callback<> action);
  void StartOwnCloud();
  void MoveOwnClock();
  Routine<> CheckDependency();
  void OnConnection(Snapshot connected);
  void OnSignedIn();
  static void FetchDates(std::vector<std::string> paths, Callback<std::vector<DateTime>, Failure> onComplete);

  std::string address;
  std::unique_ptr<CloudServer> ownCloud;
  std::string ownKey;  // to its accounts, for this run
  std::atomic<std::int64_t> ownCloudTime = 0;
  std::int64_t askedForWork = 0;  // of the own cloud, that was due at this time
  int dependencyStatus = 0;
  Callback<int> OnInitializeComplete;
  std::map<std::string, RunningRoutine> timeOutMap;
  FrameWrites* writes = nullptr;
};

template <class T>
void BackendManager::FetchData(const std::string& path, Callback<T, Failure> onComplete) {
  FetchTeamData(path, {Instance(), [onComplete](Snapshot snapshot, Failure failure) {
                         T value{};
                         if (snapshot)
                           if (const std::string error = Json::Read(snapshot.json, value); !error.empty())
                             failure = {{error}};
                         onComplete(failure ? T{} : value, failure);
                       }});
}
