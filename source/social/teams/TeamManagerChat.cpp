// What is said in the player's team, who is there, and what they do for each other.

#include <algorithm>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Feature.h"
#include "social/teams/TeamManager.h"
#include "vaza/home/HomePopUp.h"

namespace {

// Empty while nobody is signed in. UpdatePresence checks for that before it puts the id into a
// path.
std::string MyIdInChat() { return BackendManager::User() ? BackendManager::User()->UserId : std::string(); }

constexpr double requestHours = 12;

}  // namespace

// --- The chat

void TeamManager::BeginListeningToChatUpdate() { Listen("chat", {this, &TeamManager::OnChatChanged}); }

// Added and changed lines are treated alike: the line is read afresh and replaces what stood under
// its key, including the copy that SendChatMessage put there ahead of the cloud.
void TeamManager::OnChatChanged(Change change, std::string key, Snapshot text) {
  if (change == Change::Removed) {
    teamChat.erase(key);
    return MyTeamChatChanged();
  }
  TeamChat line;
  // A line that can't be read leaves teamChat as it was and raises no event.
  if (const std::string fault = Json::Read(text.json, line); !fault.empty())
    return Log::Warning("[TeamManager] A line can't be read: " + fault);
  line.chatId = key;
  const bool isWaiting = outside->isServerTimeKnown() && line.Time() > outside->now().AddMinutes(1);
  if (isWaiting && line.type == ChatType::Message && line.userId == MyIdInChat()) {
    // Said while this device's clock was ahead: it would stand below all that is said until then.
    SendChatMessage(line.message);
    return RemoveChat(key);
  }
  // Whoever asked, a request that has all its hearts is taken away by the device that hears of it,
  // and is not stored again.
  if (line.type == ChatType::RequestLives && line.livesRecieved.size() >= TeamChat::mostLives) return RemoveChat(key);
  teamChat[key] = std::move(line);
  MyTeamChatChanged();
}

std::vector<TeamChat> TeamManager::ThisSessionTeamChatData() const {
  std::vector<TeamChat> lines;
  for (const auto& [key, line] : teamChat)
    if (IsSeen(line)) lines.push_back(line);
  return lines;
}

// Walks from the end of the map, which is sorted by key. Lines hidden from this player are
// skipped, so a request to join is no news to a mere member.
std::string TeamManager::NewestLine() const {
  for (auto line = teamChat.rbegin(); line != teamChat.rend(); ++line)
    if (IsSeen(line->second)) return line->first;
  return {};
}

bool TeamManager::IsChatAwaited() const {
  const auto chat = listeners.find("chat");
  return chat != listeners.end() && BackendManager::IsAwaited(chat->second);
}

// Keys are compared as text. That gives the order of time because milliseconds since 1970 have 13
// digits at present: "1700000000500" comes after "1700000000000". With no visible line the key is
// empty and never greater.
bool TeamManager::HasNews() const { return NewestLine() > SaveManager::privateData().lastTeamChatKey; }

void TeamManager::MarkChatRead() const {
  // Also keeps the mark from moving back when the newest line, already read, has been removed.
  if (!HasNews()) return;
  SaveManager::privateData().lastTeamChatKey = NewestLine();
  SaveManager::SaveGame();
}

void TeamManager::SendChatMessage(const std::string& text) {
  // Two messages within one millisecond still get different keys: if lastSaid is 5000 and the
  // clock says 5000, the second gets 5001.
  lastSaid = std::max(outside->now().UnixMilliseconds(), lastSaid + 1);
  const std::string key = std::to_string(lastSaid), line = "team/chat/" + myTeamStatus.teamId + "/" + key + "/";
  teamChat[key] = {.chatId = key, .userId = MyIdInChat(), .message = text};  // seen at once
  MyTeamChatChanged();
  BackendManager::UpdateData(
      {{line + "userId", Json::Quote(MyIdInChat())}, {line + "type", "0"}, {line + "message", Json::Quote(text)}},
      {this, [this, key, text](const Failure& failure) {
         if (!failure) return;
         // The line shown early is taken back. The text goes into unsaid before the event, so that
         // a listener can already fetch it with TakeUnsaid.
         teamChat.erase(key);
         unsaid = text;
         MyTeamChatChanged();
         HomePopUp::Tell("chat_not_sent", "That didn't get through. Your text is still there: send it once more.");
       }});
}

// At once also here: the next change must not remove the same one again.
void TeamManager::RemoveChat(std::string key) {
  // The key is taken by value for a reason: TidyUpChat passes the key of the very entry erased
  // here, and the path below still needs it.
  teamChat.erase(key);
  BackendManager::UpdateData({{"team/chat/" + myTeamStatus.teamId + "/" + key, "null"}}, {});
}

// The player's own request for hearts, once it's old.
void TeamManager::TidyUpChat() {
  // Stops at the first match, since RemoveChat changes the map being walked; a further old request
  // waits for the next call. One made at 08:00 goes from 20:00 on.
  for (const auto& [key, line] : teamChat)
    if (line.type == ChatType::RequestLives && line.userId == MyIdInChat() &&
        line.Time().AddHours(requestHours) <= outside->now())
      return RemoveChat(key);
}

// --- Hearts

void TeamManager::AskLivesRequest(OnDone onComplete) {
  WebRequestManager::AskLivesRequest<JsonText>(
      {this, [this, onComplete = Await("hearts", std::move(onComplete))](std::optional<WebRequestError> error,
                                                                         std::optional<WebRequestResponse<JsonText>>) {
         if (!error) {
           myTeamStatus.lastAskedLives = outside->now();
           LogEvent("Team Ask Lives");
         }
         onComplete(error ? error->message : std::string());
       }});
}

// The answer may be lost. Who asks again then hears that the heart was given already, and is thanked for it.
void TeamManager::SendLives(const std::string& chatId, OnDone onDone, bool isRepeated) {
  // The first try may end in a second, which gets the wrapped onComplete and isRepeated set. So
  // 500 and then 409 counts as done, while 409 at the first try or 500 at the second is reported
  // as a failure.
  const auto onAnswer = [=, this, onComplete = Await(chatId, std::move(onDone))](std::optional<WebRequestError> error,
                                                                                 std::optional<WebRequestResponse<>>) {
    constexpr int noAnswer = 500, given = 409;
    if (error && error->errorCode == noAnswer && !isRepeated) return SendLives(chatId, onComplete, true);
    if (error && !(isRepeated && error->errorCode == given)) return onComplete(error->message);
    // The request may have been removed while the answer was on its way; without the check,
    // operator[] would create an empty line.
    if (teamChat.contains(chatId)) teamChat[chatId].livesRecieved[MyIdInChat()] = 1;
    LogEvent("Team Send Lives");
    UpdateActivePoint();
    onComplete({});
  };
  WebRequestManager::SendLives(chatId, {this, onAnswer});
}

// Each hundred counts for the team.
void TeamManager::UpdateActivePoint() {
  if (!IsOn() || !HasTeam()) return;
  // The new total is written each time, but the team's call goes out only on full hundreds: 90 to
  // 100 sends it, 100 to 110 doesn't. This relies on totals being multiples of 10.
  myTeamStatus.activePoint += 10;
  if (myTeamStatus.activePoint % 100 == 0) WebRequestManager::UpdateTeamActivePoint(myTeamStatus.teamId, {});
  BackendManager::UpdateData({{"team/players/" + MyIdInChat() + "/ap", std::to_string(myTeamStatus.activePoint)}}, {});
}

// Set up during static initialisation. The manager is asked for only inside the function, so not
// before a level is won.
static const Feature teamPoints("teams", {.afterWinCounts = [] { OurTeam().UpdateActivePoint(); }});

// --- Presence

void TeamManager::UpdatePresence() {
  if (!HasTeam() || MyIdInChat().empty()) return;
  const std::string path = "team/online/" + myTeamStatus.teamId + "/" + MyIdInChat();
  // Comes before the player is marked online: if the connection broke between the two in the other
  // order, the entry would stay behind.
  BackendManager::Instance()->DB->WriteOnDisconnect(path, "null");
  // The server fills in its own time, so this device's clock doesn't matter.
  BackendManager::UpdateData({{path, R"({".sv":"timestamp"})"}}, {});
}

void TeamManager::BeginListeningToTeamPresence() { Listen("online", {this, &TeamManager::OnPresenceChanged}); }

void TeamManager::OnPresenceChanged(Change change, std::string id, Snapshot time) {
  if (change == Change::Removed)
    onlineMembers.erase(id);
  else
    onlineMembers[id] = time.json;
  MyTeamOnlineMemberChanged();
}
