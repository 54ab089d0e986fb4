#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "backend/cloud/Failure.h"
#include "backend/cloud/Snapshot.h"
#include "engine/Callback.h"
#include "engine/DateTime.h"
#include "engine/Object.h"
#include "engine/Tween.h"

class AccountClient;
struct HttpAnswer;
struct HttpRequest;

// The way to the cloud's tree of values. One stream tells of all changes; while it is away the game is
// offline, and requests fail at once.
//
// Requests reach the cloud in the order in which they are handed over: "at once" inside the call, the
// others when the main thread next serves its posted actions.
class BackendDbManager final : public Object {
 public:
  using OnSnapshot = Callback<Snapshot, Failure>;
  using Texts = std::map<std::string, std::string>;  // JSON by path

  BackendDbManager(AccountClient& account, std::string address);
  void Init();
  // Ends the stream; nothing goes out any more.
  void GoOffline();
  // The cloud tells what is new by now, even if it doesn't know how late it is.
  void LookForEvents();

  // --- Reads. A missing node is no failure.
  void FetchData(const std::string& path, OnSnapshot onComplete);
  // Handed over at once.
  void FetchDirectly(const std::string& path, OnSnapshot onComplete);
  void FetchData(const std::vector<std::string>& paths, Callback<std::vector<Snapshot>, Failure> onComplete);
  // Milliseconds since 1970; anything else is the epoch.
  void FetchDate(const std::vector<std::string>& paths, Callback<std::vector<DateTime>, Failure> onComplete);

  // --- Writes. All together or none:
  void UpdateData(Texts values, Callback<Failure> onComplete = {});
  // The same with what `values` answers when the request is handed over.
  void UpdateData(std::function<Texts()> values, Callback<Failure> onComplete);
  void UpdateDirectly(const Texts& values, Callback<Failure> onComplete);
  // Each by itself and at once; the completion comes after the last.
  void UpdateDataRaw(const Texts& values, Callback<Failure> onComplete = {});
  void Set(const std::string& path, const std::string& json, Callback<Failure> onComplete);

  // --- Listeners, until they are removed or their owner is gone. The present value comes first. The
  // query is a list of JSON members such as "\"orderBy\":\"$key\",\"limitToLast\":20".
  // ".info/connected" and ".info/serverTimeOffset" are nodes of this device.
  int Listen(const std::string& path, Callback<Snapshot> onValue, const std::string& query = {});
  enum class Change { Added, Changed, Removed };
  int ListenToChildren(const std::string& path, Callback<Change, std::string, Snapshot> onChild,
                       const std::string& query = {});
  void Forget(int listener);
  bool IsAwaited(int listener) const;
  // Written by the cloud when this game goes away: "null" removes the node.
  void WriteOnDisconnect(const std::string& path, const std::string& json);

  bool IsConnected() const { return connection == Connection::Open; }
  bool IsConnecting() const { return connection == Connection::Opening; }
  // A cloud that others reach, too, wants more than an account's name.
  bool AsksPasswords() const { return asksPasswords; }
  // Without empty segments: "a/b" for "//a/b/".
  static std::string Clean(std::string_view path);

 private:
  enum class Connection { Closed, Opening, Open };
  struct Listener {
    std::string path, query;
    Callback<Snapshot> onValue;
    Snapshot last;
    bool isKnown = false;
    double asked = 0;  // real time
  };

  void Connect();
  void OnEvent(std::string name, std::string data);
  void OnOpen(const std::string& id, std::int64_t time);
  void OnStreamEnd();
  void OnStreamGone(const std::string& id);
  void SetConnection(Connection now);

  void Ask(HttpRequest request, Callback<const HttpAnswer&> onAnswer, bool isAgain = false);
  void Register(const std::vector<int>& names);
  void RegisterAll();
  void LeaveAtEnd();
  void AskStream(std::string body, bool onlyAsks = false);
  void Tell(Listener& listener, Snapshot value);
  void TellAll(const char* path, const std::string& json);

  AccountClient& account;
  const std::string address;
  Connection connection = Connection::Closed;
  bool isOffline = true;
  std::string streamId;
  Tween opening;    // ends an attempt that takes too long
  float pause = 1;  // seconds before the next one
  std::string serverTimeOffset;
  bool asksPasswords = false;
  std::vector<std::function<void()>> waiting;  // until it's known whether there is a connection
  std::map<int, Listener> listeners;
  Texts atEnd;
  int nextListener = 0;
};
