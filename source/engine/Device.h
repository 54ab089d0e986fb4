#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What the game can know of, and ask from, the machine it runs on.
namespace Device {

const std::string& ProductName();
const std::string& AppId();
const std::string& Version();  // three numbers, "1.0.0"
std::string Platform();
std::string Model();
std::string Name();  // that its owner gave it
std::string System();
std::string Language();  // of the device, as in "en"

// Below, equal or above zero, as the first version is older, the same or newer. "1.0" is older than "1.0.0".
int CompareVersions(std::string_view a, std::string_view b);

// Where it can; silent elsewhere.
void Vibrate(std::int64_t milliseconds);

void SetClipboard(std::string_view text);
std::string Clipboard();
// Opens a web address outside the game, without a shell. Only http, https and the game's own store
// and mail links.
bool OpenLink(const std::string& address);
// Opens a page that the game came with, by its name in assets/pages.
bool OpenPage(const std::string& name);
// What was opened last in this run, or none.
const std::string& LastLink();

}  // namespace Device
