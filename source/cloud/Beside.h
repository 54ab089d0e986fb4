#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

// A thread for what takes too long for the cloud's own, where only its end is noted.
class Beside {
 public:
  // `ring` is called from here when something is done: then the cloud's thread calls Finish.
  explicit Beside(std::function<void()> ring) : ring(std::move(ring)), thread([this] { Run(); }) {}
  // What hasn't begun isn't done any more, nor finished.
  ~Beside();

  // One after the other.
  void Do(std::function<void()> work, std::function<void()> finish);
  void Finish();
  // The same once all is done.
  void Wait();

 private:
  struct Job {
    std::function<void()> work, finish;
  };
  void Run();

  const std::function<void()> ring;
  std::mutex mutex;
  std::condition_variable changed;
  std::deque<Job> waiting, done;
  bool isWorking = false, shallStop = false;
  std::thread thread;  // last: it uses the others
};
