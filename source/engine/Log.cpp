/*
 * Sends each line to an spdlog logger on stderr and then, under a lock, to the listeners in the
 * order of their numbers. Both live in one shared State, made at first use.
 */
#include "engine/Log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <map>
#include <mutex>

namespace Log {
namespace {

// Never destroyed: other threads may still write while the program ends.
struct State {
  State() { printer->set_pattern("%Y-%m-%d %H:%M:%S.%e %^%L%$ %v"); }

  std::shared_ptr<spdlog::logger> printer = spdlog::stderr_color_mt("lorvane");
  // Recursive, so that a listener may itself write, or add and remove listeners, without blocking
  // its own thread.
  std::recursive_mutex mutex;
  std::map<int, Listener> listeners;
  int lastNumber = 0;
};

State& Shared() {
  static State& state = *new State;
  return state;
}

// Indexed by Level, so the order must match that enum.
constexpr spdlog::level::level_enum levels[] = {spdlog::level::debug, spdlog::level::info, spdlog::level::warn,
                                                spdlog::level::err};

}  // namespace

void Write(Level level, std::string_view text) {
  State& state = Shared();
  // Passed as an argument, so that braces in the text aren't read as a format.
  state.printer->log(levels[static_cast<int>(level)], "{}", text);
  const std::lock_guard lock(state.mutex);
  // A copy, since a listener may change the map while it is being gone through.
  const auto heard = state.listeners;
  for (const auto& [number, listener] : heard) listener(level, text);
}

int AddListener(Listener listener) {
  State& state = Shared();
  const std::lock_guard lock(state.mutex);
  state.listeners[++state.lastNumber] = std::move(listener);
  return state.lastNumber;
}

void RemoveListener(int number) {
  State& state = Shared();
  const std::lock_guard lock(state.mutex);
  state.listeners.erase(number);
}

void SetPrinted(Level level) { Shared().printer->set_level(levels[static_cast<int>(level)]); }

}  // namespace Log
