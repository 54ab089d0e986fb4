/*
 * Runs a piece of work once, on a helper thread or on the thread that needs it. The errand and its
 * queue entry share one State, and whoever sets isTaken first does the work. A queue entry that
 * comes too late does nothing, while a waiting thread sleeps until isDone is set.
 */
#include "engine/Errand.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

struct Errand::State {
  explicit State(std::function<void()> work) : work(std::move(work)) {}
  // Only the first who asks may do it.
  bool Take() { return !isTaken.exchange(true); }
  void Do() {
    // The work is moved out first, so that what it captured is destroyed before isDone lets a
    // waiter go on.
    std::exchange(work, nullptr)();
    isDone = true;
    isDone.notify_all();
  }

  std::function<void()> work;
  std::atomic<bool> isTaken = false, isDone = false;
};

namespace {

std::atomic<double> waited = 0;

// The other threads. They live until the program ends.
class Helpers {
 public:
  Helpers() {
    // 6 hardware threads give 3 helpers; an unknown number is reported as 0 and still gives 1.
    const unsigned count = std::clamp(std::thread::hardware_concurrency() / 2, 1u, 4u);
    for (unsigned i = 0; i < count; ++i) threads.emplace_back([this](const std::stop_token& end) { Help(end); });
  }
  void Ask(std::function<void()> work) {
    {
      const std::lock_guard lock(mutex);
      waiting.push_back(std::move(work));
    }
    changed.notify_one();
  }

 private:
  void Help(const std::stop_token& end) {
    // After a request to stop, the wait still returns true while work is queued, so the queue is
    // emptied before the thread ends.
    for (std::unique_lock lock(mutex); changed.wait(lock, end, [this] { return !waiting.empty(); });) {
      const std::function<void()> work = std::move(waiting.front());
      waiting.pop_front();
      lock.unlock();
      work();
      lock.lock();
    }
  }

  std::mutex mutex;
  std::condition_variable_any changed;
  std::deque<std::function<void()>> waiting;
  std::vector<std::jthread> threads;  // last: they use the others
};

}  // namespace

Errand::Errand(std::function<void()> work) : state(std::make_shared<State>(std::move(work))) {
  static Helpers helpers;
  helpers.Ask([state = state] {
    if (state->Take()) state->Do();
  });
}

Errand::~Errand() {
  // An errand that was moved from has no state. Work already begun is waited for, since it may use
  // what its maker is about to destroy.
  if (state && !state->Take()) state->isDone.wait(false);
}

bool Errand::IsDone() const { return state->isDone; }

void Errand::Finish() {
  if (state->Take()) return state->Do();
  const auto start = std::chrono::steady_clock::now();
  state->isDone.wait(false);
  waited += std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double Errand::Waited() { return waited; }
