/*
 * Keeps one event stream to a tree of values held by a server, and sends the reads and writes that
 * go with it. Connect opens the stream, OnOpen notes its id and registers the listeners under it,
 * OnEvent passes values on to them, and OnStreamEnd plans the next attempt. Reads, writes and
 * messages to the stream go through Ask, which holds them while the stream is opening, fails them
 * when it is closed and otherwise adds the user's token. Listeners and atEnd outlive a stream, so
 * RegisterAll sends them anew whenever one opens or the account's state changes.
 */
#include "backend/cloud/BackendDbManager.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "backend/auth/AccountClient.h"
#include "backend/http/HttpClient.h"
#include "cloud/TreePath.h"
#include "engine/Clock.h"
#include "engine/Json.h"
#include "engine/JsonText.h"
#include "engine/Log.h"
#include "engine/MainThread.h"
#include "engine/OrderedMap.h"

namespace {

// Seconds, for a request, for the opening of a stream and for how long IsAwaited waits for a
// listener's first value.
constexpr float timeOut = 10;
constexpr float longestPause = 60;

constexpr const char* connectedPath = ".info/connected";
constexpr const char* timePath = ".info/serverTimeOffset";
// Listeners below this prefix are served by TellAll and Listen; the cloud is never asked to watch
// their paths.
bool IsOfDevice(const std::string& path) { return path.starts_with(".info/"); }

// A node that isn't there arrives as the JSON text null and goes on as an empty string.
Snapshot ToSnapshot(std::string json) { return {json == "null" ? std::string() : std::move(json)}; }

// What the cloud tells by its stream.
struct CloudEvent {
  // One type serves all events: "open" uses stream, time and asksPasswords, the others use
  // listener and value.
  std::string stream, listener;
  std::int64_t time = 0;
  bool asksPasswords = false;
  JsonText value{""};
  void Describe(Fields& f) {
    f("stream", stream)("listener", listener)("time", time)("asksPasswords", asksPasswords)("value", value);
  }
};

// The values are JSON already and go in untouched; only the paths are cleaned and quoted. The path
// "/a//b" with the value 1 gives {"a/b":1}.
std::string ToObject(const BackendDbManager::Texts& values) {
  std::string json = "{";
  for (const auto& [path, value] : values) {
    if (json.size() > 1) json += ',';
    json += Json::Quote(BackendDbManager::Clean(path)) + ":" + value;
  }
  return json + "}";
}

// Ends when the last of several requests did; the first failure counts.
struct Group {
  // Answers still to come. The callbacks share the group by pointer, and the one that brings this
  // to 0 completes the whole.
  std::size_t left;
  Failure failure;
};

}  // namespace

BackendDbManager::BackendDbManager(AccountClient& account, std::string address)
    : account(account), address(std::move(address)) {}

std::string BackendDbManager::Clean(std::string_view path) {
  std::string clean;
  for (std::string_view segment : TreePath::Split(path)) clean = TreePath::Join(clean, segment);
  return clean;
}

// --- The connection

void BackendDbManager::Init() {
  // Has to come before Connect, which returns at once while this is true.
  isOffline = false;
  // Another user may listen to other records, so Register has to choose anew.
  account.StateChanged.Add(this, &BackendDbManager::RegisterAll);
  Connect();
  Log::Debug("DB Online");
}

void BackendDbManager::GoOffline() {
  // A retry planned earlier by OnStreamEnd still comes due; Connect then sees this and does
  // nothing.
  isOffline = true;
  HttpClient::Instance()->CloseStream();
  SetConnection(Connection::Closed);
}

void BackendDbManager::LookForEvents() {
  if (connection == Connection::Open) AskStream({});
}

void BackendDbManager::Connect() {
  // A retry that comes due while a stream is opening or open ends here, so there is one stream at
  // a time.
  if (isOffline || connection != Connection::Closed) return;
  // Set directly, since SetConnection would run the waiting actions and tell the listeners
  // "false".
  connection = Connection::Opening;
  HttpClient::Instance()->OpenStream({.address = address + "/events"}, {this, &BackendDbManager::OnEvent},
                                     {this, &BackendDbManager::OnStreamEnd});
  // A server may take the connection and never say a word.
  opening = Later(this, timeOut, [this] { OnStreamGone({}); });
}

// The cloud that held it may have gone without a word, and another one tells of it.
void BackendDbManager::OnStreamGone(const std::string& id) {
  // The timer in Connect passes an empty id, which fits only as long as no stream has opened. When
  // two requests of stream "s1" both learn that it is gone, the first clears streamId and the
  // second no longer matches, so the stream is ended once.
  if (id != streamId) return;  // there is a newer one
  HttpClient::Instance()->CloseStream();
  OnStreamEnd();
}

void BackendDbManager::OnStreamEnd() {
  streamId.clear();
  SetConnection(Connection::Closed);
  Later(this, pause, [this] { Connect(); });
  // The waits grow as 1, 2, 4, 8, 16, 32 and then 60 seconds, until OnOpen sets the pause back to
  // 1.
  pause = std::min(pause * 2, longestPause);
}

void BackendDbManager::SetConnection(Connection now) {
  // The state changes before the waiting actions run: they call Ask again, which would queue them
  // once more if it still found Opening.
  connection = now;
  opening.Kill();
  // What waited goes first: who hears of the connection may send something newer.
  for (const auto& action : std::exchange(waiting, {})) action();
  TellAll(connectedPath, now == Connection::Open ? "true" : "false");
}

void BackendDbManager::OnEvent(std::string name, std::string data) {
  CloudEvent event;
  // An event that can't be read is logged and dropped; the stream goes on.
  if (const std::string error = Json::Read(data, event); !error.empty())
    return Log::Error("[BackendDbManager] An event can't be read: " + error);
  if (name == "open") {
    asksPasswords = event.asksPasswords;
    return OnOpen(event.stream, event.time);
  }
  // Names start at 1 and atoi gives 0 for a text that is no number, so such an event finds no
  // listener. One for a listener that was forgotten meanwhile finds none either.
  const auto found = listeners.find(std::atoi(event.listener.c_str()));
  // An event without a value leaves the text empty and isn't told. A node that was removed comes
  // as null, which is.
  if (found != listeners.end() && !event.value.json.empty()) Tell(found->second, ToSnapshot(event.value.json));
}

void BackendDbManager::OnOpen(const std::string& id, std::int64_t time) {
  if (id.empty()) return Log::Error("[BackendDbManager] The cloud opened no stream");
  streamId = id;
  HttpClient::Instance()->SetStreamId(streamId);
  // What has to be added to this device's clock to get the cloud's: with 5000 there and 4200 here
  // it is "800".
  serverTimeOffset = std::to_string(time - Clock::UtcNow().UnixMilliseconds());
  pause = 1;
  account.WithToken({});  // whoever asks first shouldn't wait for it
  // The connection is still Opening, so Ask only queues these messages behind what already waits,
  // and SetConnection sends all of it in that order. If this came after SetConnection, a listener
  // added by one of its callbacks would be registered twice.
  RegisterAll();
  SetConnection(Connection::Open);
  TellAll(timePath, serverTimeOffset);
}

// --- Requests

// Asks with the user's token. Without a connection there's no use in it.
void BackendDbManager::Ask(HttpRequest request, Callback<const HttpAnswer&> onAnswer, bool isAgain) {
  if (connection == Connection::Opening) {
    waiting.push_back([=, this] { Ask(request, onAnswer, isAgain); });
    return;
  }
  // Posted, so that a caller never gets the failure inside its own call.
  const auto fail = [onAnswer](const std::string& why) {
    MainThread::Post([onAnswer, why] { onAnswer({.error = why}); });
  };
  if (connection == Connection::Closed) return fail("there is no connection");
  request.timeOut = timeOut;
  account.WithToken({this, [=, this](std::string token, Failure failure) {
                       if (failure) return fail(failure.messages.front());
                       HttpRequest signedRequest = request;
                       signedRequest.token = token;
                       // Notes the stream as it is when the request goes out. An answer 410 that
                       // comes late then ends that stream and not a newer one.
                       const auto take = [=, this, stream = streamId](const HttpAnswer& answer) {
                         if (answer.status == 410 && !stream.empty()) OnStreamGone(stream);
                         if (answer.status != 401) return onAnswer(answer);
                         // The account hears which token was refused before Ask wants one from it
                         // again.
                         account.OnRefused(token);
                         // The device slept longer than the token lived. What is written is held, and goes with the
                         // next write.
                         const bool canAskAgain = !isAgain && !token.empty() && request.IsRead();
                         // Only a read that carried a token is repeated, and isAgain limits that
                         // to once: a second 401 goes to the caller.
                         canAskAgain ? Ask(request, onAnswer, true) : onAnswer(answer);
                       };
                       HttpClient::Instance()->Send(std::move(signedRequest), {this, take});
                     }});
}

void BackendDbManager::FetchDirectly(const std::string& path, OnSnapshot onComplete) {
  const std::string node = Clean(path);
  // Whether there is a connection is known without asking, once one was tried.
  if (node == connectedPath) {
    // The state is looked up when this runs, not when it is queued, so a question put during the
    // opening is answered with its outcome.
    const auto tell = [this, onComplete] { onComplete({IsConnected() ? "true" : "false"}, {}); };
    if (connection == Connection::Opening)
      waiting.push_back(tell);
    else
      MainThread::Post(tell);
    return;
  }
  // Each segment is escaped by itself, which keeps the slashes between them. "a/b" leads to
  // /tree/a/b.json, and the empty path of the root to /tree.json.
  std::string escaped;
  for (std::string_view segment : TreePath::Split(node)) escaped += "/" + EscapeForAddress(segment);
  const auto take = [onComplete](const HttpAnswer& answer) {
    Failure failure;
    // A value may be anything, but it's JSON.
    if (answer.HasFailed() || !Json::IsValid(answer.body)) failure = FailureOf(answer);
    // After a failure the snapshot is empty, just as for a missing node; only the Failure tells
    // the two apart.
    onComplete(failure ? Snapshot() : ToSnapshot(answer.body), failure);
  };
  // Players write nothing there.
  const bool isMakers = TreePath::IsWithin(node, "config");
  Ask({.address = address + "/tree" + escaped + ".json", .inOrder = !isMakers}, {this, take});
}

void BackendDbManager::FetchData(const std::string& path, OnSnapshot onComplete) {
  // If the manager is gone by the time the main thread gets here, nothing is asked and onComplete
  // isn't called.
  MainThread::Post([self = Ref<BackendDbManager>(this), path, onComplete] {
    if (self) self->FetchDirectly(path, onComplete);
  });
}

void BackendDbManager::FetchData(const std::vector<std::string>& paths,
                                 Callback<std::vector<Snapshot>, Failure> onComplete) {
  // No answer would ever come to count down the group, so an empty list completes here, inside the
  // call.
  if (paths.empty()) return onComplete({}, {});
  const auto group = std::make_shared<Group>(Group{paths.size(), {}});
  // Has its full size from the start: each answer goes to the index of its path, in whatever order
  // the answers come.
  const auto read = std::make_shared<std::vector<Snapshot>>(paths.size());
  for (std::size_t i = 0; i < paths.size(); ++i)
    FetchDirectly(paths[i], {this, [group, read, i, onComplete](Snapshot snapshot, Failure failure) {
                               (*read)[i] = std::move(snapshot);
                               if (!group->failure) group->failure = failure;
                               if (--group->left) return;
                               // The caller gets one snapshot for each path, in the order of the
                               // paths, or after any failure none at all.
                               onComplete(group->failure ? std::vector<Snapshot>() : *read, group->failure);
                             }});
}

void BackendDbManager::FetchDate(const std::vector<std::string>& paths,
                                 Callback<std::vector<DateTime>, Failure> onComplete) {
  Log::Debug("Fetching Date");
  FetchData(paths,
            {this, [onComplete](std::vector<Snapshot> snapshots, Failure failure) {
               std::vector<DateTime> dates;
               for (const Snapshot& snapshot : snapshots) {
                 DateTime date = DateTime::Epoch();
                 // A missing node gives the epoch quietly. Text that is no date is logged and
                 // gives the epoch too, without becoming a Failure, so dates and paths keep the
                 // same order.
                 if (const std::string error = snapshot ? Json::Read(snapshot.json, Json::milliseconds, &date) : "";
                     !error.empty())
                   Log::Error("[BackendDbManager] No date: " + error), date = DateTime::Epoch();
                 dates.push_back(date);
               }
               onComplete(dates, failure);
             }});
}

void BackendDbManager::UpdateDirectly(const Texts& values, Callback<Failure> onComplete) {
  // A single PATCH on the root with whole paths as keys, so that nodes far apart are written by
  // one request.
  Ask({.address = address + "/tree/.json", .method = "PATCH", .body = ToObject(values), .inOrder = true},
      {this, [values, onComplete](const HttpAnswer& answer) {
         const Failure failure = FailureOf(answer);
         Log::Debug("Update child complete");
         if (failure) {
           std::string keys;
           for (const auto& [path, value] : values) keys += (keys.empty() ? "" : ", ") + path;
           Log::Warning("Update Failed For Keys " + keys + ": " + failure.messages.front());
         }
         onComplete(failure);
       }});
}

void BackendDbManager::UpdateData(std::function<Texts()> values, Callback<Failure> onComplete) {
  // values() is called only when the posted action runs, so it sees changes made since UpdateData
  // was called. What it refers to has to live until then.
  MainThread::Post([self = Ref<BackendDbManager>(this), values = std::move(values), onComplete] {
    if (self) self->UpdateDirectly(values(), onComplete);
  });
}

void BackendDbManager::UpdateData(Texts values, Callback<Failure> onComplete) {
  UpdateData([values = std::move(values)] { return values; }, std::move(onComplete));
}

// The json goes out as it is: a text has to bring its own quotes, and "null" removes the node.
void BackendDbManager::Set(const std::string& path, const std::string& json, Callback<Failure> onComplete) {
  UpdateDirectly({{path, json}}, std::move(onComplete));
}

void BackendDbManager::UpdateDataRaw(const Texts& values, Callback<Failure> onComplete) {
  if (values.empty()) return onComplete({});
  const auto group = std::make_shared<Group>(Group{values.size(), {}});
  for (const auto& [path, json] : values)
    Set(path, json, {this, [group, onComplete](Failure failure) {
                       if (!group->failure) group->failure = failure;
                       // Each value was a request of its own, so a failure here doesn't mean that
                       // nothing was written.
                       if (--group->left == 0) onComplete(group->failure);
                     }});
}

// --- Listeners

int BackendDbManager::Listen(const std::string& path, Callback<Snapshot> onValue, const std::string& query) {
  const int name = ++nextListener;
  // Entered before Register, which looks the listener up by its name.
  listeners[name] = {Clean(path), query, std::move(onValue), {}, false};
  // Without an open stream nothing is sent now; RegisterAll includes this listener when one opens.
  if (connection == Connection::Open) Register({name});
  // Only the two nodes of this device have a value at hand, and the time offset has none before
  // the first stream has opened. For other paths this is empty and the cloud sends the first
  // value.
  const Snapshot own = Clean(path) == connectedPath ? Snapshot{IsConnected() ? "true" : "false"}
                                                    : Snapshot{Clean(path) == timePath ? serverTimeOffset : ""};
  // Never inside the call.
  if (own && connection != Connection::Opening)
    MainThread::Post([self = Ref<BackendDbManager>(this), name, own] {
      // The manager may be gone by now, or the listener forgotten.
      if (!self) return;
      const auto found = self->listeners.find(name);
      if (found != self->listeners.end()) self->Tell(found->second, own);
    });
  return name;
}

int BackendDbManager::ListenToChildren(const std::string& path, Callback<Change, std::string, Snapshot> onChild,
                                       const std::string& query) {
  using Children = OrderedMap<std::string, JsonText>;
  // The children of the last snapshot, kept between calls. It starts empty, so the first snapshot
  // reports each child as Added.
  const auto known = std::make_shared<Children>();
  return Listen(path,
                {this,
                 [known, onChild](Snapshot snapshot) {
                   // From a=1, b=2 to b=3, c=4 this reports Removed a with its old value 1, then
                   // Changed b with 3 and Added c with 4. A missing node counts as one without
                   // children, so all that were known are reported as Removed.
                   Children now;
                   if (const std::string error = Json::Read(snapshot ? snapshot.json : "{}", now); !error.empty())
                     return Log::Error("[BackendDbManager] These are no children: " + error);
                   // The new state is stored before any callback runs, so a snapshot that arrives
                   // during one is compared with this state and not with an outdated one.
                   const Children before = std::exchange(*known, now);
                   for (const auto& [key, child] : before)
                     if (!now.contains(key)) onChild(Change::Removed, key, {child.json});
                   for (const auto& [key, child] : now)
                     if (!before.contains(key))
                       onChild(Change::Added, key, {child.json});
                     else if (before.at(key) != child)
                       onChild(Change::Changed, key, {child.json});
                 }},
                query);
}

void BackendDbManager::Forget(int name) {
  const auto found = listeners.find(name);
  if (found == listeners.end()) return;
  // Read before the erase, which destroys the listener and its path.
  const bool isOfDevice = IsOfDevice(found->second.path);
  listeners.erase(found);
  // Without an open stream the cloud needn't be told: the next one is only given the listeners
  // that are left.
  if (connection == Connection::Open && !isOfDevice) AskStream("{\"forget\":[\"" + std::to_string(name) + "\"]}");
}

bool BackendDbManager::IsAwaited(int listener) const {
  const auto found = listeners.find(listener);
  // While the stream is opening a value may still come, so the answer is yes; when it is closed
  // none will.
  if (connection != Connection::Open || found == listeners.end()) return connection != Connection::Closed;
  // A value from an earlier stream counts as known. Otherwise the wait ends 10 seconds after
  // Register asked.
  return !found->second.isKnown && Clock::RealTime() < found->second.asked + timeOut;
}

void BackendDbManager::WriteOnDisconnect(const std::string& path, const std::string& json) {
  // A later value for the same path replaces the earlier one. The entry stays, so that each new
  // stream is given it again.
  atEnd[path] = json;
  if (connection == Connection::Open) LeaveAtEnd();
}

void BackendDbManager::LeaveAtEnd() {
  if (!streamId.empty() && !atEnd.empty()) AskStream("{\"atEnd\":" + ToObject(atEnd) + "}");
}

// What lies in the record of whoever was signed in before waits for them: the cloud would refuse all others with it.
void BackendDbManager::Register(const std::vector<int>& names) {
  if (streamId.empty()) return;
  const BackendUser* user = account.CurrentUser();
  const std::string own = "users/" + (user ? user->UserId : "");
  std::string wishes;
  for (const int name : names) {
    Listener& listener = listeners[name];
    // With u1 signed in, "users/u2/name" is left out, while "users/u1/name" and "rooms/5" are
    // asked for. What is left out stays in listeners for a later RegisterAll.
    const bool isOthers = TreePath::IsWithin(listener.path, "users") && !TreePath::IsWithin(listener.path, own);
    if (isOthers || IsOfDevice(listener.path)) continue;
    // Starts the time that IsAwaited allows for the first value.
    listener.asked = Clock::RealTime();
    if (!wishes.empty()) wishes += ',';
    // The query is inserted unquoted as further members, so it must be valid JSON without braces:
    // {"3":{"path":"rooms/5","limitToLast":20}}.
    wishes += "\"" + std::to_string(name) + "\":{\"path\":" + Json::Quote(listener.path);
    wishes += (listener.query.empty() ? "" : "," + listener.query) + "}";
  }
  if (!wishes.empty()) AskStream("{\"listen\":{" + wishes + "}}", true);
}

void BackendDbManager::RegisterAll() {
  std::vector<int> names;
  for (const auto& [name, listener] : listeners) names.push_back(name);
  Register(names);
  LeaveAtEnd();
}

void BackendDbManager::AskStream(std::string body, bool onlyAsks) {
  // The id goes into the address now, even if Ask holds the request back; OnOpen therefore sets
  // streamId before it calls RegisterAll.
  Ask({.address = address + "/events/" + streamId,
       .method = "POST",
       .body = std::move(body),
       .inOrder = true,
       .onlyAsks = onlyAsks},
      {this, [](const HttpAnswer& answer) {
         if (const Failure failure = FailureOf(answer)) Log::Warning("[BackendDbManager] " + failure.messages.front());
       }});
}

void BackendDbManager::Tell(Listener& listener, Snapshot value) {
  // After a reconnection the cloud may send what is already known, and this keeps it from the
  // listener. isKnown is needed because last starts empty, which is also the value of a missing
  // node: that first value still has to be told.
  if (listener.isKnown && listener.last.json == value.json) return;
  listener.isKnown = true;
  listener.last = value;
  // A copy, because the callback may call Forget and so destroy the listener while it runs. For
  // the same reason the listener isn't touched after the call.
  const Callback<Snapshot> onValue = listener.onValue;
  onValue(std::move(value));
}

void BackendDbManager::TellAll(const char* path, const std::string& json) {
  // The names are gathered first and each is looked up again, since a callback may forget
  // listeners, which would break a loop over the map itself.
  std::vector<int> names;
  for (const auto& [name, listener] : listeners)
    if (listener.path == path) names.push_back(name);
  for (const int name : names)
    if (const auto found = listeners.find(name); found != listeners.end()) Tell(found->second, {json});
}
