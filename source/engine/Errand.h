#pragma once

#include <functional>
#include <memory>

// Work that would hold up a frame: one of a few other threads does it as soon as it has time. It mustn't touch what the
// game's thread changes meanwhile, objects above all.
class Errand {
 public:
  explicit Errand(std::function<void()> work);
  Errand(Errand&&) = default;
  // Where nobody has begun, it isn't done any more.
  ~Errand();

  bool IsDone() const;
  // Waits until it is done, or does it here if nobody has begun.
  void Finish();
  // Seconds that this has taken all waiters so far.
  static double Waited();

 private:
  struct State;
  std::shared_ptr<State> state;
};
