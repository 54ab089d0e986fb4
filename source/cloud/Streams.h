#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>

#include "cloud/FairQueue.h"
#include "cloud/Query.h"
#include "cloud/Tree.h"

// The open ends of games that listen to this cloud: one for each game, with all that it wants to hear of.
//
// Anybody may listen to what others write, with as many games as they like. So a write only notes where it was, and who
// listens there is looked up little by little. Each time a game hears all of the node: large ones come with pauses, or
// who writes there again and again would cost all others their data volume.
class Streams {
  using Clock = std::chrono::steady_clock;

 public:
  struct Stream {
    std::string id;
    std::string address = {};    // from which it was opened
    std::string player = {};     // who listens
    std::string waiting;         // text that still has to go out
    bool isCutOff = false;       // it left too much of that unread
    int events = 0;              // sent so far
    std::function<void()> wake;  // called when there is text again
    struct Listener {
      std::string path;
      Query query;
      std::optional<std::size_t> last = {};  // hash of what was told last
      std::uint64_t known = 0;               // the newest change when it was told
      bool isDue = false;                    // something was written there since
      Clock::time_point restsUntil = {};
    };
    std::map<std::string, Listener> listeners;  // by the name that the game gave
    std::size_t listeningBytes = 0;             // of all their texts
  };

  Streams(const Tree& tree, bool hasPauses) : tree(tree), hasPauses(hasPauses) {}

  std::shared_ptr<Stream> Open(const std::string& id, std::int64_t now, bool asksPasswords);
  // None when there is no such stream. Its id is known to its game only.
  Stream* Find(const std::string& id);
  bool Has(const std::string& id) const { return streams.contains(id); }
  void Close(const std::string& id);
  // All games have to begin anew.
  void CutOffAll();
  bool IsEmpty() const { return streams.empty(); }

  // The present values are news, and so is each new one. Throws a Refusal for too many.
  using Wishes = std::map<std::string, std::pair<std::string, Query>>;  // paths by name
  void Listen(Stream& stream, const std::string& player, const Wishes& wishes);
  void Forget(Stream& stream, const std::string& name);
  // Something was written: all who listen there are to be told.
  void Changed(const std::set<std::string>& paths);
  // This one at once,
  void TellNow(Stream& stream);
  // and the others one after the other: as many as that time allows.
  void TellSome(std::chrono::milliseconds time);
  bool HasNews() const { return !changes.empty() || !news.IsEmpty(); }
  int UntilNews() const;                               // milliseconds until the first pause ends; -1 when there is none
  std::size_t BytesTold() const { return bytesTold; }  // ever

 private:
  // A path, the stream that listens there, and the listener's name.
  using Place = std::array<std::string, 3>;
  // What was written, and how far its listeners were looked up. All may begin anew for a newer one.
  struct Change {
    std::uint64_t newest = 0, begun = 0;
    std::size_t part = 0;  // of the tree around it
    Place last = {};       // in that part
  };

  bool HasChanged(const Stream::Listener& listener) const;
  bool LookUpSome(const std::string& path, Change& change);
  void Note(Stream& stream, const std::string& name);
  void Plan(const Stream& stream, const std::string& name);
  bool Tell(Stream& stream, const std::string& name);
  void SendNews(Stream& stream, const std::string& name);
  void SetKnown(Stream::Listener& listener) const;
  const std::string& TextFor(const Stream::Listener& listener);
  void ForgetTexts();
  static void CutOff(Stream& stream);
  void Send(Stream& stream, const char* event, const std::string& json);

  const Tree& tree;
  const bool hasPauses;
  std::map<std::string, std::shared_ptr<Stream>> streams;
  std::set<Place> listening;
  std::map<std::string, Change> changes;  // whose listeners aren't all looked up, by path
  std::uint64_t changeCount = 0;
  std::string lastLookedUp;
  FairQueue news;
  std::multimap<Clock::time_point, std::pair<std::string, std::string>> resting;  // news of streams, by listener
  // What was read since the last write, by path and query: once, however many listen to it.
  std::map<std::string, std::string> texts;
  std::size_t textBytes = 0;
  std::size_t bytesTold = 0;
};
