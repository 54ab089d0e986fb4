#pragma once

#include <functional>
#include <string_view>

// Developer commands by name. There is no panel yet, so none are kept.
namespace DebugPanel {
inline void AddDelegate(std::string_view, std::function<void()>) {}
}
