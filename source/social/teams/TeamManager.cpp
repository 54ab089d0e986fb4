/*
 * Keeps the player's team in step with the cloud and carries out what the player does about teams.
 * Init fetches the player's status and, if that names a team, the team's facts, then listens to
 * both. Changes arrive in OnTeamStatusChange and OnTeamInfoChanged, which update the fields and
 * raise events for the pages. Requests to join, found or leave end in Enter or
 * UnBindListenerAndResetFlag, which set up and clear what belongs to one team. Its listeners lie
 * in a map by name; statusListener stands apart because it outlives a change of team.
 */
#include "social/teams/TeamManager.h"

#include <algorithm>

#include "backend/auth/BackendAuthManager.h"
#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "backend/config/ConnectionManager.h"
#include "backend/http/WebRequestManager.h"
#include "cloud/SearchKey.h"
#include "cloud/TeamAnswers.h"
#include "engine/Classes.h"
#include "engine/JsonRecords.h"
#include "engine/Log.h"
#include "engine/Setup.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<TeamManager>;

TeamManager& OurTeam() { return *Core::Instance()->teamManager; }

namespace {

// Empty when nobody is signed in. StatusPath would then lead to no player, so Init checks for a
// user before it fetches.
std::string MyId() { return BackendManager::User() ? BackendManager::User()->UserId : std::string(); }
std::string StatusPath() { return "team/players/" + MyId(); }

// Who leaves so often on one day waits so many minutes for the next team.
int MinutesAfter(int leaves) { return leaves > 3 ? 30 * leaves - 90 : leaves > 1 ? 5 * leaves - 5 : 0; }

template <class T>
T ReadOr(const Snapshot& snapshot, T value = {}) {
  // Without a snapshot the given value comes back. A record that can't be read gives a fresh T and
  // a warning, not a half-filled one.
  if (snapshot)
    if (const std::string fault = Json::Read(snapshot.json, value); !fault.empty())
      Log::Warning("[TeamManager] " + fault), value = T{};
  return value;
}

// Times that lie far ahead were noted by a clock that has been put right since: nobody waits for them.
PlayerTeamStatus ReadStatus(const Snapshot& snapshot) {
  auto status = ReadOr<PlayerTeamStatus>(snapshot);
  for (DateTime* time : {&status.lastAskedLives, &status.lastLeave})
    if (*time > outside->now().AddDays(1)) *time = {};
  return status;
}

// Answers with the reason of a failure, after `onSuccess`.
OnResponse<> Answer(TeamManager& manager, TeamManager::OnDone onComplete, std::function<void()> onSuccess = [] {}) {
  // onSuccess has to come first: LeaveTeam clears the team there, and the wrapped onComplete from
  // Await then redraws the pages, which must find it cleared. An empty text stands for success.
  return {&manager, [onComplete, onSuccess](std::optional<WebRequestError> error, std::optional<WebRequestResponse<>>) {
            if (!error) onSuccess();
            onComplete(error ? error->message : std::string());
          }};
}

}  // namespace

// --- Start

bool TeamManager::IsOn() { return Setup::Text("teams") == "on"; }

bool TeamManager::HasAccount() {
  const BackendAuthManager* accounts = BackendManager::Instance()->Auth.get();
  // An anonymous sign-in doesn't count as an account here, so teams stay locked for it whatever
  // the level.
  return accounts && accounts->IsLoggedIn() && !accounts->IsAnonymous();
}

bool TeamManager::IsUnlocked() { return SaveManager::publicData().currentLevelPlayed >= levelsNeeded && HasAccount(); }

void TeamManager::TellFailure(std::string fault) {
  if (fault.empty()) return;
  struct Reason {
    const char *fault, *key, *text;
  };
  // A fault that deserves its own words needs a row here; any other ends in the general message
  // about the server.
  static constexpr Reason reasons[] = {
      {TeamAnswers::isFull, "team_is_full", "This team is full."},
      {TeamAnswers::wantsHigherLevel, "team_wants_levels", "This team asks for a higher level."},
      {TeamAnswers::isGone, "team_is_gone", "This team is no longer there."},
      {TeamAnswers::isElsewhere, "team_other", "You are in another team already."},
      {TeamAnswers::tooManyCame, "team_join_tomorrow",
       "Too many came into this team from your network today. Try again tomorrow."}};
  // The fault looked for is a std::string, so the rows are compared by their text and not by
  // pointer.
  const auto* reason = std::ranges::find(reasons, fault, &Reason::fault);
  if (reason != std::end(reasons)) return HomePopUp::Tell(reason->key, reason->text);
  HomePopUp::Tell("dependency_failed_info", "Failed connecting to our server");
}

void TeamManager::LogEvent(const char* name) {
  WrapperClass::LogEvent(name, {{"player_level", std::to_string(SaveManager::publicData().currentLevelPlayed)}});
}

void TeamManager::Init(Callback<bool> onComplete) {
  // With teams switched off there is nothing to wait for: the caller hears success and nothing is
  // subscribed.
  if (!IsOn()) return onComplete(true);
  // Init runs again after a sign-in, so each subscription is removed before it is added; otherwise
  // one event would be handled twice.
  BackendAuthManager::SignedIn->Remove(this, &TeamManager::OnSignedIn);
  BackendAuthManager::SignedIn->Add(this, &TeamManager::OnSignedIn);
  BackendAuthManager::SignedOut->Remove(this, &TeamManager::OnSignedOut);
  BackendAuthManager::SignedOut->Add(this, &TeamManager::OnSignedOut);
  Event<bool>& connection = Connections().BackendConnectionChanged;
  connection.Remove(this, &TeamManager::OnConnectionChanged);
  connection.Add(this, &TeamManager::OnConnectionChanged);
  // The subscriptions are made before this return, so a later sign-in can call Init again.
  if (!BackendManager::User()) return onComplete(false);
  // Covers the first of two fetches. OnStatusFetched drops the flag and raises it again if the
  // team's facts have to follow.
  isFetching = true;
  BackendManager::FetchTeamData(StatusPath(), {this, [this, onComplete](Snapshot status, Failure failure) {
                                                 OnStatusFetched(std::move(status), failure, onComplete);
                                               }});
}

void TeamManager::OnStatusFetched(Snapshot status, Failure failure, Callback<bool> onComplete) {
  isFetching = false;
  if (failure) return onComplete(false);
  myTeamStatus = ReadStatus(status);
  StoreTeamId();
  BackendDbManager& database = *BackendManager::Instance()->DB;
  // A repeated Init replaces the old listener, so a status change isn't reported twice.
  if (statusListener) database.Forget(statusListener);
  statusListener = database.Listen(StatusPath(), {this, &TeamManager::OnTeamStatusChange});
  // A player without a team needs no second fetch, and the start is complete here.
  if (!HasTeam()) {
    alreadyFetched = true;
    return onComplete(true);
  }
  isFetching = true;
  BackendManager::FetchTeamData("team/info/" + myTeamStatus.teamId,
                                {this, [this, onComplete](Snapshot info, Failure failure) {
                                   isFetching = false;
                                   if (failure) return onComplete(false);
                                   alreadyFetched = true;
                                   // The facts are in place before the team's listeners begin and
                                   // before the caller hears of success.
                                   OnTeamInfoChanged(std::move(info));
                                   ListenToTeam();
                                   onComplete(true);
                                 }});
}

void TeamManager::OnSignedIn() {
  if (!IsReady()) Init({});
}

void TeamManager::OnSignedOut() {
  // Drops only the listeners of the team. The one on the player's status is forgotten separately
  // below, and its 0 means there is none.
  UnBindListenerAndResetFlag();
  alreadyFetched = false;
  if (BackendManager::Instance()->DB && statusListener) BackendManager::Instance()->DB->Forget(statusListener);
  statusListener = 0;
}

void TeamManager::OnConnectionChanged(bool isConnected) {
  if (isConnected) UpdatePresence();
}

void TeamManager::OnDisable() {
  if (IsOn() && BackendManager::Instance()->DB) OnSignedOut();
}

bool TeamManager::IsLeader() const { return HasTeam() && myTeamInfo.leader == MyId(); }

std::shared_ptr<UserData> TeamManager::GetUserData(const std::string& id) {
  // One shared object for each id: an unknown id makes an empty entry that is filled below, and
  // later calls get the same one without a new fetch. It is returned at once, possibly before its
  // data has arrived.
  std::shared_ptr<UserData>& data = userDataMap[id];
  if (!data) {
    data = std::make_shared<UserData>(id);
    data->FetchData({this, [this] { MyTeamMembersChanged(); }});  // their level tells their place
  }
  return data;
}

// --- What the cloud tells

void TeamManager::OnTeamStatusChange(Snapshot status) {
  // Taken before anything is overwritten: the old id shows whether the team changed, and the name
  // is needed for SentAway after the team's facts have been cleared.
  const std::string before = myTeamStatus.teamId, name = myTeamInfo.name;
  const DateTime lastLeave = myTeamStatus.lastLeave;
  myTeamStatus = ReadStatus(status);
  // Who leaves has that noted.
  const bool isSentAway = !before.empty() && !HasTeam() && myTeamStatus.lastLeave == lastLeave;
  if (myTeamStatus.teamId != before) {
    // Somebody let the player in, or sent them away: how often they left stays known.
    const PlayerTeamStatus now = myTeamStatus;
    // Clearing keeps only the leave counter and the last leave, so the status just read is put
    // back afterwards. The listeners are forgotten by their numbers, so it doesn't matter that
    // teamId is already the new one.
    UnBindListenerAndResetFlag();
    myTeamStatus = now;
    if (HasTeam()) Enter(myTeamStatus.teamId);
    StoreTeamId();
  }
  // Raised once the old team is cleared and the new one entered, so whoever listens sees the
  // finished state.
  PlayerStatusChanged();
  // Leaving by choice doesn't end here, whichever news is first. If the status comes first,
  // lastLeave has changed; if the request's answer comes first, the old team id is already empty.
  if (isSentAway) SentAway(name);
}

void TeamManager::OnTeamInfoChanged(Snapshot info) {
  // The id is taken from the status and not from the record. No record means the team is gone, and
  // the id is cleared so that the player counts as having none.
  myTeamInfo = ReadOr<TeamInfo>(info);
  if (info)
    myTeamInfo.teamId = myTeamStatus.teamId;
  else
    myTeamStatus.teamId.clear();
  MyTeamInfoChanged();
}

void TeamManager::Enter(const std::string& teamId) {
  // Set at once, without waiting for the status listener. When that reports the same team later,
  // OnTeamStatusChange sees no difference and doesn't clear everything.
  myTeamStatus.teamId = teamId;
  ListenToTeam();
  StoreTeamId();
}

void TeamManager::ListenToTeam() {
  // A name not yet in the map gives 0, which means no listener. The reference writes the new
  // number straight into the map.
  int& listener = listeners["info"];
  if (!listener)
    listener = BackendManager::Instance()->DB->Listen("team/info/" + myTeamStatus.teamId,
                                                      {this, &TeamManager::OnTeamInfoChanged});
  BeginListeningToChatUpdate();
  UpdatePresence();
}

void TeamManager::Listen(const char* part, Callback<Change, std::string, Snapshot> onChange) {
  int& listener = listeners[part];
  // Without a team, or with a listener already there, nothing happens, so pages may call this as
  // often as they redraw.
  if (HasTeam() && !listener)
    listener = BackendManager::Instance()->DB->ListenToChildren("team/" + (part + ("/" + myTeamStatus.teamId)),
                                                                std::move(onChange));
}

void TeamManager::StoreTeamId() {
  PublicData& player = SaveManager::publicData();
  // Enter and the status changes come here often; the game is saved only if the id differs.
  if (player.teamId == myTeamStatus.teamId) return;
  player.teamId = myTeamStatus.teamId;
  SaveManager::SaveGame();
}

// What the player did about teams before stays known: how long to wait depends on it.
void TeamManager::UnBindListenerAndResetFlag() {
  // The exchange leaves the map empty, which Listen needs: a number left behind would pass for a
  // running listener, and the next team would get none.
  for (const auto& [part, listener] : std::exchange(listeners, {})) BackendManager::Instance()->DB->Forget(listener);
  // A fresh status drops the team id and the pending requests along with everything else that
  // isn't copied over.
  PlayerTeamStatus status;
  status.leaveCounter = myTeamStatus.leaveCounter;
  status.lastLeave = myTeamStatus.lastLeave;
  myTeamStatus = status;
  myTeamInfo = {};
  myTeamMembersMap.clear();
  teamChat.clear();
  onlineMembers.clear();
  userDataMap.clear();
  unsaid.clear();
}

// --- Coming and going

double TeamManager::SecondsUntilJoin() const {
  const DateTime now = outside->now();
  // The wait ends with the day. Who leaves at 23:50 and owes 30 minutes may join again at
  // midnight.
  if (now.Date() > myTeamStatus.lastLeave.Date()) return 0;
  // Two leaves cost 5 minutes, three cost 10, four cost 30, five cost 60. After a fourth leave at
  // 10:00, 600 seconds are left at 10:20; a time already past gives 0.
  return std::max(0., myTeamStatus.lastLeave.AddMinutes(MinutesAfter(myTeamStatus.leaveCounter)) - now);
}

double TeamManager::SecondsAfterLeaving() const {
  const bool isFirst = outside->now().Date() > myTeamStatus.lastLeave.Date();
  // One more than the counter, for the leave that would come now. With one leave today that makes
  // two, so 5 minutes or 300 seconds; the first leave of a day costs nothing.
  return isFirst ? 0 : 60 * MinutesAfter(myTeamStatus.leaveCounter + 1);
}

void TeamManager::ResetPenalty() {
  // Only the cloud's number is set to 0 here. The local counter follows when the status listener
  // reports the change.
  if (outside->now().Date() > myTeamStatus.lastLeave.Date() && myTeamStatus.leaveCounter > 0)
    BackendManager::UpdateData({{StatusPath() + "/leaveCounter", "0"}}, {});
}

void TeamManager::JoinTeam(const std::string& teamId, Callback<> onComplete) {
  if (const double left = SecondsUntilJoin(); left > 0) {
    const std::string time = CooldownManager::GetCooldownTextFromTimeLeft(left, false);
    Windows().ShowInfo(
        {.message = Utilities::Replace(outside->translate("wait_join_team", "Wait {0} to join team"), "{0}", time)});
    // The caller is answered here too, because TeamItem has locked its button and waits for this
    // call.
    return onComplete();
  }
  ResetPenalty();
  PublicData& player = SaveManager::publicData();
  WebRequestManager::JoinTeam(
      teamId, player.playerName, player.currentLevelPlayed, player.socialId,
      {this,
       [this, teamId, onComplete](std::optional<WebRequestError> error, std::optional<WebRequestResponse<>> answer) {
         // The cloud already counts the player as a member, so the team is entered as after a
         // success, but without the message and the event.
         if (error && error->message == TeamAnswers::isMember) {
           Enter(teamId);
         } else if (error) {
           TellFailure(error->message);
         } else if (answer->message == TeamAnswers::hasJoined) {
           HomePopUp::Tell("team_join_success_desc", "Joined Successfully");
           Enter(teamId);
           LogEvent("Team Joined");
           // Enter has only begun to listen, and myTeamInfo may not hold the new team's name yet,
           // so it is fetched for the report.
           BackendManager::FetchData<TeamInfo>("team/info/" + teamId, {[](TeamInfo team, const Failure&) {
                                                 LoyaltyFunctions::TrackAction("TEAM_JOINED", {{"name", team.name}});
                                               }});
         } else if (answer->message == TeamAnswers::hasAsked) {
           // Noted here without waiting for the cloud, so the row that redraws in onComplete
           // already finds the request.
           myTeamStatus.pendingTeams[teamId] = outside->now().UnixMilliseconds();
           HomePopUp::Tell("team_join_request_desc", "Join request has been sent");
         }
         onComplete();
       }});
}

TeamManager::OnDone TeamManager::Await(const std::string& what, OnDone onComplete) {
  const auto show = [this] {
    MyTeamChatChanged();
    MyTeamMembersChanged();
  };
  // Noted before the redraw, so pages draw the matter as awaited. The key tells what is meant:
  // "leave", a member's id or a chat line's id.
  awaited.insert(what);
  show();
  // Takes its own copies, since it runs long after Await has returned. The note goes before the
  // redraw, or the pages would keep showing the matter as awaited; the caller hears last.
  return {this, [=, this](const std::string& fault) {
            awaited.erase(what);
            show();
            onComplete(fault);
          }};
}

void TeamManager::LeaveTeam(OnDone onComplete) {
  const bool isNewDay = myTeamStatus.lastLeave.Date() < outside->now().Date();
  // Comes before the request, while the team's id and chat are still there.
  TidyUpChat();
  WebRequestManager::LeaveTeam(isNewDay, myTeamStatus.teamId,
                               Answer(*this, Await("leave", std::move(onComplete)), [this] {
                                 // Clearing empties teamId, and StoreTeamId then saves that empty
                                 // id; the other way round the old team would stay in the save.
                                 UnBindListenerAndResetFlag();
                                 StoreTeamId();
                                 LogEvent("Team Member Left");
                               }));
}

void TeamManager::CreateTeam(const TeamInfo& team, OnDone onComplete) {
  ResetPenalty();
  PublicData& player = SaveManager::publicData();
  WebRequestManager::CreateTeam<TeamInfo>(
      team, player.playerName, player.currentLevelPlayed, player.socialId,
      {this,
       [this, onComplete](std::optional<WebRequestError> error, std::optional<WebRequestResponse<TeamInfo>> made) {
         if (error) return onComplete(error->message);
         // The answer already carries the facts, so they are there before the new listener has
         // reported anything.
         myTeamInfo = made->data;
         Enter(made->data.teamId);
         LogEvent("Team Created");
         LoyaltyFunctions::TrackAction("TEAM_CREATED", {{"name", myTeamInfo.name},
                                                        {"type", myTeamInfo.open ? "Open" : "Close"},
                                                        {"requiredLevel", std::to_string(myTeamInfo.required_level)},
                                                        {"coins", "-1000"}});
         onComplete({});
       }});
}

void TeamManager::EditTeam(const TeamInfo& team, OnDone onComplete) {
  const std::string node = "team/info/" + myTeamStatus.teamId + "/";
  // The level followed by the time in milliseconds: level 30 at 1700000000000 gives
  // 301700000000000. As the time has 13 digits, a higher level always makes a larger number, and
  // among equal levels the later edit does.
  const std::string index = std::to_string(team.required_level) + std::to_string(outside->now().UnixMilliseconds());
  // Writes just these five entries, so the name, the leader and the rest of the record stay as
  // they are. Texts are quoted because the values are JSON. A closed team gets null for its index
  // and thereby no place in that order.
  BackendManager::UpdateData(
      {{node + "badge", Json::Quote(team.badge)},
       {node + "description", Json::Quote(team.description)},
       {node + "required_level", std::to_string(team.required_level)},
       {node + "open", team.open ? "true" : "false"},
       {node + "open_index", team.open ? index : "null"}},
      {this, [onComplete](Failure failure) { onComplete(failure ? failure.messages.front() : std::string()); }});
}

void TeamManager::KickMember(const std::string& memberId, OnDone onComplete) {
  // Awaited under the member's id, so several members can be waited for independently.
  WebRequestManager::KickMember(
      myTeamStatus.teamId, memberId,
      Answer(*this, Await(memberId, std::move(onComplete)), [] { LogEvent("Team Member Kicked"); }));
}

void TeamManager::AnswerRequest(const std::string& chatId, bool isAccepted, OnDone onComplete) {
  // Both answers share this callback, and the chat line's id marks which request is awaited until
  // it comes.
  const auto onAnswer = Answer(*this, Await(chatId, std::move(onComplete)), [isAccepted] {
    LogEvent(isAccepted ? "Team Request Accepted" : "Team Request Rejected");
  });
  if (isAccepted)
    WebRequestManager::AcceptJoinTeamRequest(myTeamStatus.teamId, chatId, onAnswer);
  else
    WebRequestManager::RejectJoinTeamRequest(myTeamStatus.teamId, chatId, onAnswer);
}

// --- Members

void TeamManager::BeginListenMyTeamMembers() { Listen("members", {this, &TeamManager::OnMemberChanged}); }

void TeamManager::OnMemberChanged(Change change, std::string id, Snapshot member) {
  // Anything but a removal replaces the whole record, so a new member and a changed one are
  // treated alike. The id is set after the assignment, which would otherwise overwrite it.
  if (change == Change::Removed)
    myTeamMembersMap.erase(id);
  else
    (myTeamMembersMap[id] = ReadOr<TeamMember>(member)).id = id;
  MyTeamMembersChanged();
}

std::vector<TeamMember> TeamManager::MyMembers() {
  std::vector<TeamMember> members;
  for (const auto& [id, member] : myTeamMembersMap) members.push_back(member);
  return ByLevel(std::move(members));
}

std::vector<TeamMember> TeamManager::ByLevel(std::vector<TeamMember> members) {
  // Highest level first, and equal levels keep their order, so rows don't jump about. The sort
  // asks for a level many times, which GetUserData answers from its map. Asking for an unknown
  // member starts a fetch, and the members event then brings a new sort with the real level.
  std::ranges::stable_sort(members, std::greater(), [this](const TeamMember& member) {
    return GetUserData(member.id)->PlayerPublicData().currentLevelPlayed;
  });
  return members;
}

// --- Other teams

namespace {

std::vector<TeamInfo> ReadTeams(const std::string& json) {
  std::vector<TeamInfo> teams;
  OrderedMap<std::string, TeamInfo> all;
  // A fault is only logged; the teams that were read are still returned.
  if (const std::string fault = Json::ReadEach(json, all); !fault.empty()) Log::Warning("[TeamManager] " + fault);
  for (auto& [id, team] : all) {
    // The id is the key of the record and has to be copied into the team before the map is
    // dropped.
    team.teamId = id;
    teams.push_back(std::move(team));
  }
  return teams;
}

}  // namespace

void TeamManager::SearchTeam(const std::string& text, OnTeams onComplete) {
  const std::string key = SearchKey(text);
  // The value is quoted as JSON first and escaped for the address afterwards; the other way round
  // the quotes would go out unescaped.
  const auto query = [](const char* name, const std::string& value) {
    return std::string(name) + "=" + EscapeForAddress(Json::Quote(value));
  };
  // Finds entries that begin with the key, because the upper end is the key plus a very high
  // character: "cat" finds "cat" and "cats" but not "dog". At most the first 50 in that order come
  // back.
  WebRequestManager::FetchFromDatabase<JsonText>(
      "team/info", {query("orderBy", "sn"), query("startAt", key), query("endAt", key + "\uFBFF"), "limitToFirst=50"},
      WebRequestManager::functionTimeOut,
      {this, [onComplete](std::optional<WebRequestError> error, std::optional<WebRequestResponse<JsonText>> found) {
         if (error) return onComplete(error->message, {});
         std::vector<TeamInfo> teams = ReadTeams(found->data.json);
         // Size counts along with activity: 10 points and 20 members make 70. This changes only
         // the fetched copies, which go on to the caller with the raised number.
         for (TeamInfo& team : teams) team.activePoint += 3 * team.memberCount;
         std::ranges::stable_sort(teams, std::greater(), &TeamInfo::activePoint);
         onComplete({}, teams);
       }});
}

void TeamManager::FetchOpenTeam(OnTeams onComplete) {
  // Asks for teams, open or closed, whose required level is between 0 and the player's. The limit
  // counts from the upper end, so among more than 50 those closest to the player's level are kept.
  // The %22 are quotes already escaped for the address.
  WebRequestManager::FetchFromDatabase<JsonText>(
      "team/info",
      {"orderBy=%22required_level%22", "startAt=0",
       "endAt=" + std::to_string(SaveManager::publicData().currentLevelPlayed), "limitToLast=50"},
      WebRequestManager::functionTimeOut,
      {this, [onComplete](std::optional<WebRequestError> error, std::optional<WebRequestResponse<JsonText>> found) {
         if (error) return onComplete(error->message, {});
         std::vector<TeamInfo> teams = ReadTeams(found->data.json);
         // Puts the most demanding teams first, whatever order the answer had.
         std::ranges::stable_sort(teams, std::greater(), &TeamInfo::required_level);
         onComplete({}, teams);
       }});
}

void TeamManager::FetchSearchMembers(const std::string& teamId,
                                     Callback<std::string, std::vector<TeamMember>> onComplete) {
  BackendManager::FetchTeamData("team/members/" + teamId, {this, [this, onComplete](Snapshot found, Failure failure) {
                                                             if (failure)
                                                               return onComplete(failure.messages.front(), {});
                                                             Members members;
                                                             // A team without a members record gives an empty
                                                             // list and no fault.
                                                             if (found) Json::ReadEach(found.json, members);
                                                             std::vector<TeamMember> all;
                                                             for (auto& [id, member] : members) {
                                                               member.id = id;
                                                               all.push_back(member);
                                                             }
                                                             // Levels of members not asked about before are still
                                                             // on their way, so this order may be provisional.
                                                             // MyTeamMembersChanged is raised as each of them
                                                             // arrives.
                                                             onComplete({}, ByLevel(all));
                                                           }});
}
