#pragma once

#include <functional>
#include <utility>

// Base of all state that belongs to a class and not to an object; keeps the list of it.
class RunStateBase {
 public:
  // Gives every such value its first value back. Called when a run of the game starts.
  static void ResetAll();

 protected:
  RunStateBase();
  ~RunStateBase() = default;
  virtual void Reset() = 0;

 private:
  RunStateBase* next;
};

// The one holder for class-wide state. It returns to its first value when a new run starts, so that
// the game can start many times in one process and nothing leaks from one run into the next.
//   static inline RunState<std::vector<Ref<ILiveContent>>> all;
//   all->push_back(this);
template <class T>
class RunState final : public RunStateBase {
 public:
  RunState() : make([] { return T(); }), value(make()) {}
  explicit RunState(T first) : make([first] { return first; }), value(std::move(first)) {}

  T& operator*() { return value; }
  T* operator->() { return &value; }

 private:
  void Reset() override { value = make(); }

  std::function<T()> make;
  T value;
};

// The instance of a class that has one for each run, made when it is first asked for:
//   static LevelStar& Instance() { return OneARun<LevelStar>(); }
template <class T>
T& OneARun() {
  static RunState<T> instance;
  return *instance;
}
