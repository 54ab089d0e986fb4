#pragma once

#include <chrono>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "cloud/News.h"

class Store;

// The clouds that share a store: which of them live, and what they tell each other.
//
// Each has an entry with the name of its keeper, who changes it every second: the cloud itself, as long as it lives.
// An entry that stood still for some seconds gets another keeper, who ends what that cloud has left.
class Clouds {
 public:
  // Tests don't wait that long for a beat.
  explicit Clouds(Store& store, std::chrono::milliseconds betweenBeats = std::chrono::seconds(1))
      : store(store), betweenBeats(betweenBeats) {}
  // At the start.
  void Join();
  // Of this cloud: 8 letters, new whenever it joins.
  const std::string& Id() const { return id; }

  // Something for all others, told by the running step: they hear it once that is done.
  void Tell(const News& news);
  // Nobody knows whether the step that told this was done: this cloud hears of it with the next news.
  void HearLater(const News& news);

  // --- Many times a second
  bool IsTimeToMeet() const { return Clock::now() >= nextMeeting; }
  // The others may soon give this cloud up: it meets them before it does anything else.
  bool IsLate() const;
  // How far this cloud's clock is ahead of that of all, in milliseconds.
  std::int64_t Ahead() const { return ahead; }
  int UntilMeeting() const;  // milliseconds; -1 when there is nobody to meet
  // Whether the others still count on this cloud. One that did nothing for too long was given up, and has joined anew.
  bool ShowUp();
  // What others have told since, the first word of each first.
  std::vector<News> Hear();
  // Whether this one does what is due. If several did, each would undo the others' steps.
  bool IsFirst() const;
  // Clouds that have ended, and are left to this one.
  std::vector<std::string> Ended();
  // Nothing of it is left.
  void Forget(const std::string& ended);

 private:
  using Clock = std::chrono::steady_clock;
  struct Other {
    std::string entry;        // as it was last seen
    Clock::time_point since;  // it was first seen so
    std::string heard;        // the last key of its news
  };

  std::map<std::string, std::string> Entries() const;
  std::string Entry() const;
  void ForgetOldNews();
  bool TakeOver(const std::string& cloud, const std::string& entry);

  Store& store;
  const std::chrono::milliseconds betweenBeats;
  std::string id;
  std::set<std::string> kept;  // clouds whose keeper this one is, itself among them
  std::map<std::string, Other> others;
  std::vector<News> unheard;  // that came before the store was lost
  std::int64_t ahead = 0;
  std::uint64_t beats = 0, told = 0, oldNews = 0;
  Clock::time_point nextMeeting = {}, nextBeat = {}, lastLook = {};
};
