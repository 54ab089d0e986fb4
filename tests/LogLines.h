/*
 * Collects the log's lines of at least a chosen level from construction to destruction, for tests
 * to search.
 */
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/Log.h"

// What the log says while this lives.
struct LogLines {
  explicit LogLines(Log::Level least = Log::Level::Debug)
      : listener(Log::AddListener([this, least](Log::Level level, std::string_view line) {
          if (level >= least) lines.emplace_back(line);
        })) {}
  ~LogLines() { Log::RemoveListener(listener); }
  LogLines(const LogLines&) = delete;

  bool Tell(std::string_view part) const {
    return std::any_of(lines.begin(), lines.end(),
                       [part](const std::string& line) { return line.find(part) != line.npos; });
  }

  // Declared before the listener, so it exists by the time the callback that fills it is added.
  std::vector<std::string> lines;

 private:
  int listener;
};
