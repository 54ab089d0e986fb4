/*
 * Checks in which order FairQueue serves its askers: each job adds its letter to done when it is
 * carried out. A job gets an effort and returns false if it needs more, to be asked again later.
 * The queue remembers the time that askers and addresses have used, so the blocks within a case
 * build on each other.
 */
#include <chrono>
#include <string>
#include <thread>

#include "Testing.h"
#include "cloud/FairQueue.h"

namespace {

struct Desk {
  // Takes more than a little when its name is in capitals.
  void Add(const std::string& asker, const std::string& address, char name, int milliseconds = 0) {
    queue.Add(asker, address, [=, this](std::size_t effort) {
      // Refuses before it sleeps or writes, so a first try costs almost nothing.
      if (name < 'a' && effort <= 1000) return false;
      std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
      done += name;
      return true;
    });
  }
  std::string DoAll() {
    while (!queue.IsEmpty()) queue.DoNext();
    return std::exchange(done, {});
  }

  FairQueue queue;
  std::string done;
};

}  // namespace

TEST_CASE("Who took least of the cloud's time is served first, and what takes more is done after what takes little") {
  Desk desk;
  for (const char name : {'a', 'b', 'c'}) desk.Add("mira", "here", name, 100);
  CHECK(desk.DoAll() == "abc");
  desk.Add("mira", "here", 'm', 20);
  desk.Add("theo", "here", 't');
  CHECK(desk.DoAll() == "tm");
  // Each guest is a new one, but their address is known.
  desk.Add("guest", "here", 'g');
  desk.Add("ann", "there", 'a');
  // The guest's address has mira's 320 milliseconds against it already, ann's has none.
  CHECK(desk.DoAll() == "ag");

  desk.Add("ann", "there", 'A');
  desk.Add("ann", "there", 'n');  // after her first, whatever that takes
  desk.Add("theo", "there", 't');
  CHECK(desk.DoAll() == "tAn");
}

TEST_CASE("What takes more begins a round, so that no answer that is ready waits for it") {
  Desk desk;
  for (const char name : {'a', 'B', 'c'}) desk.Add({name}, "here", name);
  // An hour, so that the round ends by the queue's own choice and not for want of time.
  desk.queue.DoSome(std::chrono::hours(1));
  CHECK(std::exchange(desk.done, {}) == "ac");
  desk.Add("late", "here", 'd');
  desk.queue.DoSome(std::chrono::hours(1));
  CHECK(std::exchange(desk.done, {}) == "d");
  desk.queue.DoSome(std::chrono::hours(1));
  CHECK(desk.done == "B");
}
