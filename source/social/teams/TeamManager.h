#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "backend/cloud/BackendDbManager.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "social/friends/UserData.h"
#include "social/teams/TeamRecords.h"

// The player's team: who is in it, what is said there, and who is online. Teams are off unless the setting "teams"
// is "on": then nothing is asked of the cloud, and nobody sees that there are any.
//
// The cloud decides who comes and goes (cloud/functions/TeamFunctions.cpp); its nodes below "team" are listened to.
class TeamManager final : public Component {
 public:
  using OnDone = Callback<std::string>;  // why it failed; empty when it was done
  // What callers pass that do no more than this: it tells the player when something has failed.
  static void TellFailure(std::string fault);

  static bool IsOn();
  // Teams are for players who have won some levels and have linked an account.
  static constexpr int levelsNeeded = 30;
  static bool IsUnlocked();
  static bool HasAccount();
  void OnDisable() override;

  void Init(Callback<bool> onComplete);
  // Whether it's known if the player has a team, and which.
  bool IsReady() const { return alreadyFetched && myTeamStatus.teamId == myTeamInfo.teamId; }
  bool isFetching = false;

  const PlayerTeamStatus& MyTeamStatus() const { return myTeamStatus; }
  const TeamInfo& MyTeamInfo() const { return myTeamInfo; }
  bool HasTeam() const { return !myTeamStatus.teamId.empty(); }
  bool IsLeader() const;
  Event<> PlayerStatusChanged;
  Event<std::string> SentAway;  // by the leader of the team of that name
  Event<> MyTeamInfoChanged;

  // What others may know of a player; read once and kept.
  std::shared_ptr<UserData> GetUserData(const std::string& id);

  // --- Coming and going. Who left several times on a day waits longer each time.
  double SecondsUntilJoin() const;
  double SecondsAfterLeaving() const;  // that the player would wait who left now
  void JoinTeam(const std::string& teamId, Callback<> onComplete);
  void LeaveTeam(OnDone onComplete);
  void CreateTeam(const TeamInfo& team, OnDone onComplete);
  void EditTeam(const TeamInfo& team, OnDone onComplete);
  void KickMember(const std::string& memberId, OnDone onComplete);
  void AnswerRequest(const std::string& chatId, bool isAccepted, OnDone onComplete);
  // Whether the answer about a member or a line of the chat is on its way, by the id, or about "leave" or "hearts":
  // nobody asks twice.
  bool IsAwaited(const std::string& what) const { return awaited.contains(what); }

  // --- Members, those with the highest level first
  void BeginListenMyTeamMembers();
  std::vector<TeamMember> MyMembers();
  std::vector<TeamMember> ByLevel(std::vector<TeamMember> members);
  Event<> MyTeamMembersChanged;  // also when more is known of somebody, in whatever team

  // --- The chat, oldest first. Only the leader sees who asks to come in.
  void BeginListeningToChatUpdate();
  std::vector<TeamChat> ThisSessionTeamChatData() const;
  bool IsChatAwaited() const;  // the cloud hasn't told it yet
  // Whether something was said that the player hasn't seen.
  bool HasNews() const;
  void MarkChatRead() const;
  void SendChatMessage(const std::string& text);
  // What didn't get through, once: the player may say it again.
  std::string TakeUnsaid() { return std::exchange(unsaid, {}); }
  void RemoveChat(std::string key);
  void AskLivesRequest(OnDone onComplete);
  void SendLives(const std::string& chatId, OnDone onComplete, bool isRepeated = false);
  Event<> MyTeamChatChanged;

  // --- Who is online, the player included
  void BeginListeningToTeamPresence();
  bool IsOnline(const std::string& id) const { return onlineMembers.contains(id); }
  int OnlineMembers() const { return static_cast<int>(onlineMembers.size()); }
  Event<> MyTeamOnlineMemberChanged;

  // Once for each won level and each heart given.
  void UpdateActivePoint();

  // --- Other teams
  using OnTeams = Callback<std::string, std::vector<TeamInfo>>;
  // Those whose name begins so, the most active first.
  void SearchTeam(const std::string& text, OnTeams onComplete);
  // Those that the player is far enough for, the highest first.
  void FetchOpenTeam(OnTeams onComplete);
  void FetchSearchMembers(const std::string& teamId, Callback<std::string, std::vector<TeamMember>> onComplete);

 private:
  using Members = OrderedMap<std::string, TeamMember>;
  using Change = BackendDbManager::Change;

  void OnSignedIn();
  void OnSignedOut();
  void OnConnectionChanged(bool isConnected);
  void OnStatusFetched(Snapshot status, Failure failure, Callback<bool> onComplete);
  void OnTeamStatusChange(Snapshot status);
  void OnTeamInfoChanged(Snapshot info);
  void OnMemberChanged(Change change, std::string id, Snapshot member);
  void OnChatChanged(Change change, std::string key, Snapshot line);
  void OnPresenceChanged(Change change, std::string id, Snapshot time);

  OnDone Await(const std::string& what, OnDone onComplete);
  void Enter(const std::string& teamId);
  void ListenToTeam();
  void UpdatePresence();
  void ResetPenalty();
  void StoreTeamId();
  void UnBindListenerAndResetFlag();
  void TidyUpChat();
  bool IsSeen(const TeamChat& line) const { return line.type != ChatType::RequestJoin || IsLeader(); }
  std::string NewestLine() const;  // its key
  static void LogEvent(const char* name);
  void Listen(const char* part, Callback<Change, std::string, Snapshot> onChange);

  PlayerTeamStatus myTeamStatus;
  TeamInfo myTeamInfo;
  Members myTeamMembersMap;
  std::map<std::string, TeamChat> teamChat;
  std::map<std::string, std::string> onlineMembers;
  std::map<std::string, std::shared_ptr<UserData>> userDataMap;
  std::set<std::string> awaited;
  std::string unsaid;
  std::int64_t lastSaid = 0;  // its time is a line's key: no two may have the same
  bool alreadyFetched = false;
  int statusListener = 0;
  std::map<std::string, int> listeners;  // of the team, by the part that they listen to
};

TeamManager& OurTeam();
