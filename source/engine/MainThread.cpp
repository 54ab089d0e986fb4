#include "engine/MainThread.h"

#include <deque>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/Callback.h"

namespace MainThread {
namespace {
std::mutex mutex;
std::deque<std::function<void()>> posted;   // by other threads
std::deque<std::function<void()>> running;  // of this frame
bool isRunning = false;
const std::thread::id mainThread = std::this_thread::get_id();
}  // namespace

void Post(std::function<void()> action) {
  if (std::this_thread::get_id() == mainThread && isRunning) {
    running.push_back(std::move(action));
    return;
  }
  const std::lock_guard lock(mutex);
  posted.push_back(std::move(action));
}

void Run() {
  {
    const std::lock_guard lock(mutex);
    std::swap(running, posted);
  }
  isRunning = true;
  while (!running.empty()) {
    const auto action = std::move(running.front());
    running.pop_front();
    Guard(nullptr, "posted action", action);
  }
  isRunning = false;
}

void Clear() {
  const std::lock_guard lock(mutex);
  posted.clear();
  running.clear();
}

}  // namespace MainThread
