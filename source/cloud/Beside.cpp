/*
 * Runs jobs one by one on a second thread and keeps their ends until Finish is called. Jobs change
 * lists under the mutex, but work and finish run without it, so that both may call Do.
 */
#include "cloud/Beside.h"

#include <utility>

Beside::~Beside() {
  {
    const std::lock_guard lock(mutex);
    shallStop = true;
  }
  changed.notify_one();
  thread.join();
}

void Beside::Do(std::function<void()> work, std::function<void()> finish) {
  {
    const std::lock_guard lock(mutex);
    waiting.push_back({std::move(work), std::move(finish)});
  }
  changed.notify_one();
}

void Beside::Run() {
  for (std::unique_lock lock(mutex);;) {
    changed.wait(lock, [this] { return shallStop || !waiting.empty(); });
    if (shallStop) return;
    Job job = std::move(waiting.front());
    waiting.pop_front();
    isWorking = true;
    lock.unlock();
    job.work();
    lock.lock();
    isWorking = false;
    done.push_back(std::move(job));
    changed.notify_one();
    // The mutex is still held: calling Do or Finish from `ring` would block.
    ring();
  }
}

void Beside::Finish() {
  std::unique_lock lock(mutex);
  const std::deque<Job> finished = std::exchange(done, {});
  lock.unlock();
  for (const Job& job : finished) job.finish();
}

void Beside::Wait() {
  {
    std::unique_lock lock(mutex);
    changed.wait(lock, [this] { return waiting.empty() && !isWorking; });
  }
  Finish();
}
