/*
 * Gives the names of the app and the machine, compares versions and reaches the desktop around the
 * game. Clipboard texts and links are kept in one record of the run besides going to SDL, so that
 * a run without video can still read them back. OpenLink and OpenPage each check their input in
 * their own way and then share Open.
 */
#include "engine/Device.h"

#include <SDL.h>
#include <sys/utsname.h>

#include <algorithm>
#include <array>
#include <cstdlib>

#include "engine/Files.h"
#include "engine/RunState.h"

namespace Device {

const std::string& ProductName() {
  static const std::string name = "Lorvane";
  return name;
}
const std::string& AppId() {
  static const std::string id = "org.lorvane.game";
  return id;
}
const std::string& Version() {
  static const std::string version = LORVANE_VERSION;
  return version;
}

std::string Platform() { return SDL_GetPlatform(); }

std::string Model() {
  utsname names;
  return uname(&names) == 0 ? names.machine : "";
}

std::string Name() {
  utsname names;
  return uname(&names) == 0 ? names.nodename : "";
}

std::string System() {
  utsname names;
  return uname(&names) == 0 ? std::string(names.sysname) + " " + names.release : "";
}

std::string Language() {
  const char* language = std::getenv("LANG");
  // "de_DE.UTF-8" gives "de"; an empty value, "C" or "POSIX" starts below 'a' and gives "en".
  return language && language[0] >= 'a' ? std::string(language).substr(0, 2) : "en";
}

int CompareVersions(std::string_view a, std::string_view b) {
  while (!a.empty() || !b.empty()) {
    const auto next = [](std::string_view& text) {
      // A version that has run out counts as -1, below a written 0, so "1.2" comes before "1.2.0".
      // Parts compare as numbers: "1.10" against "1.9" gives 1.
      if (text.empty()) return -1;
      const std::size_t dot = text.find('.');
      const int number = std::atoi(std::string(text.substr(0, dot)).c_str());
      text = dot == std::string_view::npos ? std::string_view() : text.substr(dot + 1);
      return number;
    };
    const int left = next(a), right = next(b);
    if (left != right) return left - right;
  }
  return 0;
}

void Vibrate(std::int64_t milliseconds) {
  // Opened at the first call and kept; when that fails, null is kept and later calls do nothing.
  static SDL_Haptic* const vibrator = [] {
    SDL_Haptic* opened = SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0 ? SDL_HapticOpen(0) : nullptr;
    return opened && SDL_HapticRumbleInit(opened) == 0 ? opened : nullptr;
  }();
  if (vibrator) SDL_HapticRumblePlay(vibrator, 1, static_cast<std::uint32_t>(milliseconds));
}

// --- The desktop around the game. Without a window there is none: what would go there is kept.

namespace {
struct Kept {
  std::string clipboard, link;
};
RunState<Kept> kept;

bool HasDesktop() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }
}  // namespace

void SetClipboard(std::string_view text) {
  kept->clipboard = text;
  // Takes the kept string, since a string_view need not end in a zero.
  if (HasDesktop()) SDL_SetClipboardText(kept->clipboard.c_str());
}

std::string Clipboard() {
  if (!HasDesktop()) return kept->clipboard;
  char* text = SDL_GetClipboardText();
  std::string copy(text);
  // SDL allocated the text, so it has to go back through SDL_free, after the copy.
  SDL_free(text);
  return copy;
}

static bool Open(const std::string& address) {
  // Kept before the attempt, so LastLink names the address even when opening fails.
  kept->link = address;
  return !HasDesktop() || SDL_OpenURL(address.c_str()) == 0;
}

bool OpenLink(const std::string& address) {
  constexpr std::array schemes{"https://", "http://", "mailto:", "market://", "amzn://"};
  if (std::none_of(schemes.begin(), schemes.end(), [&](const char* scheme) { return address.starts_with(scheme); }))
    return false;
  return Open(address);
}

bool OpenPage(const std::string& name) {
  const Files::Path page = Files::Assets() + "/pages/" + name;
  // A page that doesn't exist is neither opened nor kept as the last link.
  return Files::Exists(page) && Open(page);
}

const std::string& LastLink() { return kept->link; }

}  // namespace Device
