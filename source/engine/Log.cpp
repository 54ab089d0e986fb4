#include "engine/Log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <map>
#include <mutex>

namespace Log {
namespace {

std::recursive_mutex mutex;
std::map<int, Listener> listeners;
int lastNumber = 0;

spdlog::logger& Printer() {
  static const std::shared_ptr<spdlog::logger> printer = [] {
    auto logger = spdlog::stderr_color_mt("lorvane");
    logger->set_pattern("%H:%M:%S.%e %^%L%$ %v");
    return logger;
  }();
  return *printer;
}

constexpr spdlog::level::level_enum levels[] = {spdlog::level::debug, spdlog::level::info, spdlog::level::warn,
                                                spdlog::level::err};

}  // namespace

void Write(Level level, std::string_view text) {
  Printer().log(levels[static_cast<int>(level)], "{}", text);
  const std::lock_guard lock(mutex);
  const auto heard = listeners;
  for (const auto& [number, listener] : heard) listener(level, text);
}

int AddListener(Listener listener) {
  const std::lock_guard lock(mutex);
  listeners[++lastNumber] = std::move(listener);
  return lastNumber;
}

void RemoveListener(int number) {
  const std::lock_guard lock(mutex);
  listeners.erase(number);
}

void SetPrinted(Level level) { Printer().set_level(levels[static_cast<int>(level)]); }

}  // namespace Log
