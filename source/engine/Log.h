#pragma once

#include <functional>
#include <string>
#include <string_view>

// The game's log. Lines carry the class name in brackets, as in "[EventBus] ...". Any thread may
// write; listeners (the debug panel, tests) hear every line.
namespace Log {

enum class Level { Debug, Info, Warning, Error };

void Write(Level level, std::string_view text);
inline void Debug(std::string_view text) { Write(Level::Debug, text); }
inline void Info(std::string_view text) { Write(Level::Info, text); }
inline void Warning(std::string_view text) { Write(Level::Warning, text); }
inline void Error(std::string_view text) { Write(Level::Error, text); }

using Listener = std::function<void(Level, std::string_view)>;
// Returns a number to remove the listener with.
int AddListener(Listener listener);
void RemoveListener(int number);

// Lines below this level are not printed, but listeners still hear them.
void SetPrinted(Level level);

}  // namespace Log
