#pragma once

#include <functional>
#include <string>

// Messages of the desktop, which players see while the game's window is hidden. A click brings the window back.
// Without a desktop they are only kept.
namespace DesktopNotice {

// `onClick` may come a frame or a day later, also while no frame runs.
void Show(const std::string& title, const std::string& text, std::function<void()> onClick);
// The last one of this run, as "TITLE: TEXT"; empty when there was none.
const std::string& Last();

}  // namespace DesktopNotice
