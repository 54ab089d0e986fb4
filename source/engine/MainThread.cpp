/*
 * Brings functions from other threads to the main one. Post queues them in posted under the lock,
 * and Run moves that queue to running, adds the rest of each finished Errand behind it and works
 * until running is empty.
 */
#include "engine/MainThread.h"

#include <deque>
#include <list>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/Callback.h"
#include "engine/Clock.h"
#include "engine/Errand.h"

namespace MainThread {
namespace {
std::mutex mutex;
std::deque<std::function<void()>> posted;   // by other threads
std::deque<std::function<void()>> running;  // of this frame
bool isRunning = false;

struct Awaited {
  std::function<void()> rest;
  Errand work;
};
std::list<Awaited> awaited;
// Taken while static objects are set up, so it is the thread that starts the program.
const std::thread::id mainThread = std::this_thread::get_id();
}  // namespace

void Post(std::function<void()> action) {
  // The thread is compared first, so that other threads touch neither isRunning nor running, which
  // have no lock here.
  if (std::this_thread::get_id() == mainThread && isRunning) {
    running.push_back(std::move(action));
    return;
  }
  const std::lock_guard lock(mutex);
  posted.push_back(std::move(action));
}

void PostAfter(std::function<void()> work, std::function<void()> rest) {
  awaited.push_back({std::move(rest), Errand(std::move(work))});
}

void Run() {
  {
    const std::lock_guard lock(mutex);
    std::swap(running, posted);
  }
  std::erase_if(awaited, [](Awaited& one) {
    if (Clock::IsSimulated()) one.work.Finish();
    if (!one.work.IsDone()) return false;
    running.push_back(std::move(one.rest));
    return true;
  });
  isRunning = true;
  while (!running.empty()) {
    // Taken out before it runs, because the action may itself add to running or clear it.
    const auto action = std::move(running.front());
    running.pop_front();
    Guard(nullptr, "posted action", action);
  }
  isRunning = false;
}

void Clear() {
  awaited.clear();
  const std::lock_guard lock(mutex);
  posted.clear();
  running.clear();
}

}  // namespace MainThread
