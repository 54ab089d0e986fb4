#include "backend/cloud/FrameWrites.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "cloud/TreePath.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Tween.h"
#include "engine/Vault.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/SaveFile.h"
#include "shell/account/AccountRecord.h"

template struct Registered<FrameWrites>;

struct FrameWrites::Changes {
  HeldWrites::Tickets held;
  HeldWrites::Texts values;  // as the frame left them
  std::vector<Callback<Failure>> onComplete;
  std::string name;
};

// --- The frame

void FrameWrites::OnCreate() {
  outside->beforeSave = [self = Ref(this)] {
    if (self) self->BeforeSave();
  };
  frame.emplace();
}

void FrameWrites::Add(const HeldWrites::Tickets& tickets, Callback<Failure> onComplete) {
  if (!changes) changes = std::make_shared<Changes>();
  changes->held.insert(changes->held.end(), tickets.begin(), tickets.end());
  changes->onComplete.push_back(std::move(onComplete));
}

// While nothing can be saved, at least the cloud shall have it at once.
void FrameWrites::EndFrame() {
  if (changes) SaveManager::SaveGame();
  frame.reset();
  if (changes) SendUntil(Close());
}

// A frame with a fixed step waits for the disk, as it does for the cloud's answers.
void FrameWrites::OnLateFrame() {
  EndFrame();
  frame.emplace();
  if (Clock::IsSimulated() && SaveManager::IsAwaited()) SaveFile::Finish();
}

// The system may end the game in the background.
void FrameWrites::OnPause(bool paused) {
  if (paused)
    EndFrame();
  else
    frame.emplace();
}

namespace {

// Of two records that are equally far the one with the later date is the newer. Clocks may be wrong: so it always
// grows, also beyond this device's last work, and by chance, so that two devices which follow the same record never
// come to the same one.
const DateTime* MakeRecordNewest() {
  PlayerData& player = SaveManager::playerData();
  DateTime& last = player.privateData.lastSavedDate;
  const DateTime work = DateTime::FromUnixMilliseconds(LastOf(player.works, player.device));
  const std::size_t chance = std::hash<std::string>()(Vault::RandomId()) % 1000;
  last = std::max(outside->now(), std::max(last, work).AddSeconds(0.001 * static_cast<double>(1 + chance)));
  return &last;
}

// The first work of this version's: what was done before counts as one, too.
void BeginWorks(PlayerData& player) {
  const std::int64_t before = player.privateData.lastSavedDate.UnixMilliseconds();
  if (player.works.empty() && before > 0) player.works[olderGames] = before;
}

}  // namespace

// While another device is known to be ahead, a small deed doesn't make this record the newest. Work does, which nobody
// gives up unasked.
void FrameWrites::BeforeSave() {
  using RecordMirror::Deed;
  auto [values, deed] = RecordMirror::Take();
  PlayerData& player = SaveManager::playerData();
  if (deed == Deed::Work) BeginWorks(player);
  if (deed == Deed::Work || (deed == Deed::Small && !AccountRecord::IsBehind()))
    values.emplace_back(MakeRecordNewest());
  if (deed == Deed::Work) player.works[player.device] = player.privateData.lastSavedDate.UnixMilliseconds();
  if (!values.empty()) BackendManager::UpdatePlayerData(std::move(values));
  if (!changes) return;
  SaveManager::SaveGameAndTell({this, [this, closed = Close()](bool) { SendUntil(closed); }});
}

namespace {

// The member that names the last write, as the cloud gets it.
std::pair<std::string, std::string> LastWrite() {
  const PlayerData& player = SaveManager::playerData();
  const CloudValue write(&player.privateData.lastWrite);
  return {"users/" + player.lastBackendId + "/" + write.path, write.json};
}

}  // namespace

std::shared_ptr<FrameWrites::Changes> FrameWrites::Close() {
  const std::shared_ptr<Changes> closed = leaving.emplace_back(std::exchange(changes, {}));
  // With all that may still be lost on the way: the cloud never has a change without those before it.
  for (const HeldWrites::Ticket& ticket : onTheWay)
    if (std::ranges::find(closed->held, ticket.path, &HeldWrites::Ticket::path) == closed->held.end())
      closed->held.push_back(ticket);
  std::erase_if(closed->held, [](const HeldWrites::Ticket& ticket) { return HeldWrites::Read({ticket}).empty(); });
  if (!closed->held.empty()) Name(*closed);
  onTheWay = closed->held;
  closed->values = HeldWrites::Read(closed->held);
  return closed;
}

// It's saved together with what it names: whatever ends the game, the next run knows its own write.
void FrameWrites::Name(Changes& closed) {
  PlayerData& player = SaveManager::playerData();
  const KnownWrites::Write write = player.knownWrites.Next(player.privateData.lastSavedDate, player.works);
  player.privateData.lastWrite.json = Json::Write(write);
  closed.name = write.name;
  for (const HeldWrites::Ticket& ticket : HeldWrites::Hold({LastWrite()})) closed.held.push_back(ticket);
}

void FrameWrites::Clear() {
  onTheWay.clear();
  if (changes) leaving.push_back(std::exchange(changes, {}));
  if (next) leaving.push_back(std::exchange(next, {}));
  for (const std::shared_ptr<Changes>& each : std::exchange(leaving, {}))
    for (const Callback<Failure>& tell : each->onComplete) tell({{"The player goes on with another record"}});
}

// --- To the cloud

void FrameWrites::SendUntil(const std::shared_ptr<Changes>& last) {
  if (std::ranges::find(leaving, last) == leaving.end()) return;
  for (std::shared_ptr<Changes> first; first != last;) {
    first = leaving.front();
    leaving.pop_front();
    SendInTurn(first);
  }
}

// Each has all of those before it that may be lost: however slow the cloud is, only the last one waits.
void FrameWrites::SendInTurn(const std::shared_ptr<Changes>& last) {
  if (sent.expired()) return Send(last);
  if (next) {
    last->onComplete.insert(last->onComplete.begin(), next->onComplete.begin(), next->onComplete.end());
    SaveManager::playerData().knownWrites.Drop(next->name);
  }
  next = last;
}

void FrameWrites::Send(const std::shared_ptr<Changes>& changes) {
  const auto tell = [changes](const Failure& failure) {
    for (const Callback<Failure>& each : changes->onComplete) each(failure);
  };
  if (const Failure failure = BackendManager::CheckIfCanUpdatedata(); failure || changes->values.empty())
    return tell(failure);
  const auto finish = [this, changes, tell](Failure failure) {
    KnownWrites& known = SaveManager::playerData().knownWrites;
    if (!failure && known.Has(changes->name)) known.SetLast(changes->name);
    if (!failure) HeldWrites::Release(changes->held);
    // One that is refused doesn't hold up the others.
    if (failure.isFinal)
      for (const HeldWrites::Ticket& ticket : changes->held) SendAlone(ticket);
    OnSent(failure);
    tell(failure);
    sent.reset();
    if (next) Send(std::exchange(next, {}));
  };
  sent = changes;
  BackendManager::Instance()->DB->UpdateDirectly(changes->values, {this, finish});
}

// With the name, so that it doesn't come between what another device has written.
void FrameWrites::SendAlone(const HeldWrites::Ticket& ticket) {
  HeldWrites::Texts values = HeldWrites::Read({ticket});
  if (values.empty()) return;
  const auto write = LastWrite();
  if (!TreePath::IsWithin(write.first, BackendDbManager::Clean(ticket.path))) values.insert(write);
  const auto finish = [this, ticket](Failure failure) {
    if (failure.isFinal) Log::Error("[FrameWrites] " + ticket.path + " is refused: " + failure.messages.front());
    if (!failure || failure.isFinal) HeldWrites::Release({ticket});
    OnSent(failure);
  };
  BackendManager::Instance()->DB->UpdateDirectly(values, {this, finish});
}

// What fails while the connection stands is sent again, ever less often. When it returns all is sent anyway.
void FrameWrites::OnSent(const Failure& failure) {
  constexpr float longestPause = 60;
  if (!failure) return void(retryPause = 1);
  constexpr int hasAnotherState = 412;
  if (failure.errorCode == hasAnotherState) AccountRecord::OnRefused();
  if (!*BackendManager::IsOnline || std::exchange(isRetryDue, true)) return;
  Later(this, retryPause, [this] {
    isRetryDue = false;
    if (*BackendManager::IsOnline && !HeldWrites::IsEmpty()) BackendManager::UpdatePendingPlayerData();
  });
  retryPause = std::min(retryPause * 2, longestPause);
}
