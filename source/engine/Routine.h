#pragma once

#include <any>
#include <concepts>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

#include "engine/Object.h"

// Resumable routines: functions that wait, and go on one step a frame.
//
//   Routine<> Chest::Open() {
//     PlayClip("open");
//     co_await Seconds(0.5f);
//     co_await Until([this] { return !IsPlaying(); });
//     const int coins = co_await CountCoins();   // another routine, with its result
//     Show(coins);
//   }
//   StartRoutine(Open());                        // hosted by a component: ends with it
//
// A routine is never a lambda with captures, and takes its parameters by value: references and
// views would dangle after the first wait. As a member it keeps its object's memory while it runs,
// also when another object hosts it.

// What a routine waits for. A wait lasts until the next frame at least, except conditions, which
// are tested first in the same step.
struct NextFrame {};
// The end of this frame, after drawing.
struct EndOfFrame {};
// Seconds of game time.
struct Seconds {
  explicit Seconds(float seconds) : seconds(seconds) {}
  float seconds;
};
// Seconds of real time, also while the game's speed is 0.
struct RealSeconds {
  explicit RealSeconds(float seconds) : seconds(seconds) {}
  float seconds;
};
// Anything that answers true once the wait is over; asked once a frame.
struct Until {
  explicit Until(std::function<bool()> done) : done(std::move(done)) {}
  std::function<bool()> done;
};
struct While {
  explicit While(std::function<bool()> holds) : holds(std::move(holds)) {}
  std::function<bool()> holds;
};

// When a waiting routine goes on.
struct Alarm {
  enum class Kind { None, Frame, FrameEnd, GameTime, RealTime, Condition, Running };
  // The present moment, read once for many alarms.
  struct Now {
    Now();
    std::int64_t frame;
    double time, realTime;
  };

  // True while the next step certainly does nothing. Conditions have to be asked.
  bool Sleeps(const Now& now) const {
    if (kind == Kind::None || kind == Kind::FrameEnd || kind == Kind::Running) return false;
    return now.frame <= frame || (kind == Kind::RealTime ? now.realTime : now.time) < until;
  }

  Kind kind = Kind::None;
  std::int64_t frame = 0;  // in which the wait began; it ends in a later one
  double until = 0;
};

// The running side of a routine and of all that it waits for in turn.
class RoutineStack {
 public:
  void WaitFor(Alarm::Kind kind, double seconds = 0, std::function<bool()> done = nullptr);
  bool WaitIsOver() const;

  std::coroutine_handle<> leaf;  // the innermost routine, which runs next
  std::any yielded;              // what the last step yielded
  Alarm alarm;

 private:
  std::function<bool()> done;
};

template <class T>
class Routine;

namespace routines {

struct PromiseBase {
  PromiseBase() = default;
  // The first parameter of a member routine is its object: its memory stays.
  template <class Self, class... Args>
  explicit PromiseBase(Self& self, Args&...) {
    if constexpr (std::is_convertible_v<Self*, const Object*>) kept = Keep(&self);
  }

  struct Final {
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> ended) noexcept {
      PromiseBase& promise = ended.promise();
      if (!promise.caller) return std::noop_coroutine();
      promise.stack->leaf = promise.caller;
      return promise.caller;
    }
    void await_resume() const noexcept {}
  };
  struct Suspend {
    bool ready = false;
    bool await_ready() const noexcept { return ready; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const noexcept {}
  };

  std::suspend_always initial_suspend() noexcept { return {}; }
  Final final_suspend() noexcept { return {}; }
  void unhandled_exception() { error = std::current_exception(); }

  template <class Value>
  Suspend yield_value(Value value) {
    stack->yielded = std::move(value);
    stack->WaitFor(Alarm::Kind::Frame);
    return {};
  }

  Suspend await_transform(NextFrame) { return Waiting(Alarm::Kind::Frame); }
  Suspend await_transform(EndOfFrame) { return Waiting(Alarm::Kind::FrameEnd); }
  Suspend await_transform(Seconds wait) { return Waiting(Alarm::Kind::GameTime, wait.seconds); }
  Suspend await_transform(RealSeconds wait) { return Waiting(Alarm::Kind::RealTime, wait.seconds); }
  Suspend await_transform(Until wait) {
    if (wait.done()) return {true};
    return Waiting(Alarm::Kind::Condition, 0, std::move(wait.done));
  }
  Suspend await_transform(While wait) {
    return await_transform(Until([holds = std::move(wait.holds)] { return !holds(); }));
  }
  template <class U>
  auto await_transform(Routine<U>&& routine) {
    return typename Routine<U>::Awaiter{std::move(routine), stack};
  }
  // Running things that can be waited for: a started routine, a tween, a clip. They offer Done().
  template <class Running>
    requires(!requires { typename Running::promise_type; }) && requires(Running running) {
      { running.Done() } -> std::convertible_to<bool>;
    }
  Suspend await_transform(Running running) {
    if (running.Done()) return {true};
    return Waiting(Alarm::Kind::Running, 0, [running] { return running.Done(); });
  }

  Suspend Waiting(Alarm::Kind kind, double seconds = 0, std::function<bool()> done = nullptr) {
    stack->WaitFor(kind, seconds, std::move(done));
    return {};
  }

  RoutineStack* stack = nullptr;
  std::coroutine_handle<> caller;
  std::exception_ptr error;
  Keep kept;
};

template <class T>
struct Promise : PromiseBase {
  using PromiseBase::PromiseBase;
  Routine<T> get_return_object();
  template <class U>
  void return_value(U&& value) {
    result.emplace(std::forward<U>(value));
  }
  std::optional<T> result;
};

template <>
struct Promise<void> : PromiseBase {
  using PromiseBase::PromiseBase;
  Routine<void> get_return_object();
  void return_void() {}
};

}  // namespace routines

// A routine that was made and not started. Hand it to StartRoutine, await it in another routine, or
// step it by hand; dropping it half-run is fine.
template <class T = void>
class [[nodiscard]] Routine {
 public:
  using promise_type = routines::Promise<T>;
  using Handle = std::coroutine_handle<promise_type>;

  Routine() = default;
  explicit Routine(Handle handle) : handle(handle) {}
  Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, nullptr)), stack(std::move(other.stack)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(handle, other.handle);
    std::swap(stack, other.stack);
    return *this;
  }
  ~Routine() {
    if (handle) handle.destroy();
  }

  explicit operator bool() const { return handle != nullptr; }

  // One step by hand: goes on if its wait is over. False once it has ended. An error inside comes
  // out here.
  bool Step() {
    if (!handle || handle.done()) return false;
    if (!stack) {
      stack = std::make_unique<RoutineStack>();
      handle.promise().stack = stack.get();
      stack->leaf = handle;
    }
    stack->yielded.reset();
    if (!stack->WaitIsOver()) return true;
    stack->alarm.kind = Alarm::Kind::None;
    stack->leaf.resume();
    if (handle.done() && handle.promise().error) std::rethrow_exception(handle.promise().error);
    return !handle.done();
  }
  // What the last step yielded, or none: co_yield in this routine or in one that it awaits.
  template <class Value>
  const Value* Yielded() const {
    return stack ? std::any_cast<Value>(&stack->yielded) : nullptr;
  }
  const RoutineStack* Stack() const { return stack.get(); }
  bool Done() const { return !handle || handle.done(); }

  struct Awaiter {
    Routine routine;
    RoutineStack* stack;

    bool await_ready() const { return routine.Done(); }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<> caller) {
      auto& promise = routine.handle.promise();
      promise.stack = stack;
      promise.caller = caller;
      stack->leaf = routine.handle;
      return routine.handle;
    }
    T await_resume() {
      if (routine.handle && routine.handle.promise().error) std::rethrow_exception(routine.handle.promise().error);
      if constexpr (!std::is_void_v<T>) return std::move(*routine.handle.promise().result);
    }
  };

 private:
  Handle handle;
  std::unique_ptr<RoutineStack> stack;
};

namespace routines {
template <class T>
Routine<T> Promise<T>::get_return_object() {
  return Routine<T>(std::coroutine_handle<Promise>::from_promise(*this));
}
inline Routine<void> Promise<void>::get_return_object() {
  return Routine<void>(std::coroutine_handle<Promise>::from_promise(*this));
}
}  // namespace routines
