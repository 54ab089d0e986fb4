#include "engine/Window.h"

#include <SDL.h>

#include <algorithm>
#include <csignal>
#include <memory>
#include <optional>
#include <string_view>

#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/PackedSheet.h"
#include "engine/Preferences.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "engine/Sprite.h"
#include "engine/Texture.h"

namespace {

// Where the window lies while it doesn't fill the screen.
struct WindowPlace {
  SDL_Rect area{};
  SDL_Point frame{};  // what the desktop adds at its left and top
  bool isMaximized = false;
};

struct WindowState {
  SDL_Window* sdl = nullptr;
  SDL_GLContext context = nullptr;
  bool isShown = false;
  double frameTime = 1 / 60.;
  WindowPlace place;
  SDL_Rect typingArea{};   // as input methods know it
  bool isCommand = false;  // the last key, so its letter isn't meant
};
std::unique_ptr<WindowState> window;

void FitToWindow() {
  int width, height;
  SDL_GL_GetDrawableSize(window->sdl, &width, &height);
  Screen::SetPixels(width, height);
}

// How many pictures of the screen each of the game's stays: 60 a second are enough, about half of them aren't.
constexpr int PicturesEach(int rate) { return std::max((rate + 5) / 60, 1); }
static_assert(PicturesEach(59) == 1 && PicturesEach(100) == 1 && PicturesEach(119) == 2 && PicturesEach(144) == 2);

// The screen sets the pace, as far as it can: a clock of our own would get out of step with it.
void KeepPaceWithScreen() {
  SDL_DisplayMode screen{};
  SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window->sdl), 0), &screen);
  const int rate = screen.refresh_rate < 30 ? 60 : screen.refresh_rate;  // some don't know theirs
  const int pictures = PicturesEach(rate);
  SDL_GL_SetSwapInterval(pictures);
  window->frameTime = static_cast<double>(pictures) / rate;
}

// Of the player's own: a new window doesn't fill the screen unasked.
constexpr const char* fillsScreen = "Fills the screen";
constexpr const char* isMaximized = "Window is maximized";
constexpr const char* windowWidth = "Window's width";
constexpr const char* windowHeight = "Window's height";

bool HasFlag(SDL_WindowFlags flag) { return SDL_GetWindowFlags(window->sdl) & flag; }

SDL_Point FrameSize() {
  SDL_Point size{};
  SDL_GetWindowBordersSize(window->sdl, &size.y, &size.x, nullptr, nullptr);
  return size;
}

void RememberPlace() {
  if (HasFlag(SDL_WINDOW_FULLSCREEN)) return;
  window->place.isMaximized = HasFlag(SDL_WINDOW_MAXIMIZED);
  if (window->place.isMaximized) return;
  SDL_Rect& area = window->place.area;
  SDL_GetWindowPosition(window->sdl, &area.x, &area.y);
  SDL_GetWindowSize(window->sdl, &area.w, &area.h);
  window->place.frame = FrameSize();
}

// For the next start.
void SaveLook() {
  RememberPlace();
  Preferences::SetInt(fillsScreen, HasFlag(SDL_WINDOW_FULLSCREEN));
  Preferences::SetInt(isMaximized, window->place.isMaximized);
  if (window->place.area.w == 0) return;  // maximized from the start on
  Preferences::SetInt(windowWidth, window->place.area.w);
  Preferences::SetInt(windowHeight, window->place.area.h);
}

void PutWindow(const SDL_Rect& place) {
  SDL_SetWindowSize(window->sdl, place.w, place.h);
  SDL_SetWindowPosition(window->sdl, place.x, place.y);
}

// The frame comes back a little later, and moves what lies in it.
void PutBack() {
  SDL_Rect place = window->place.area;
  const SDL_Point frame = FrameSize();
  place.x -= window->place.frame.x - frame.x;
  place.y -= window->place.frame.y - frame.y;
  PutWindow(place);
}

// Under X11 the window takes the screen's size itself: there may be no window manager that gives it.
void FillScreen(bool on) {
  RememberPlace();
  const bool hasOwnPlace = !window->place.isMaximized && std::string_view(SDL_GetCurrentVideoDriver()) == "x11";
  SDL_Rect screen;
  if (on && hasOwnPlace && SDL_GetDisplayBounds(std::max(SDL_GetWindowDisplayIndex(window->sdl), 0), &screen) == 0)
    PutWindow(screen);
  SDL_SetWindowFullscreen(window->sdl, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  if (!on && hasOwnPlace) PutBack();
  if (!on && window->place.isMaximized) SDL_MaximizeWindow(window->sdl);
}

// Windows count in points of their own.
Vector2 ToCanvas(int x, int y) {
  int width, height;
  SDL_GetWindowSize(window->sdl, &width, &height);
  const Vector2 size{static_cast<float>(width), static_cast<float>(height)};
  const Vector2 share = Vector2{static_cast<float>(x), static_cast<float>(y)} / size - Vector2{0.5f, 0.5f};
  return share * Screen::Size() * Vector2{1, -1};
}

SDL_Rect ToWindow(const Box& box) {
  int width, height;
  SDL_GetWindowSize(window->sdl, &width, &height);
  const Vector2 scale = Vector2{static_cast<float>(width), static_cast<float>(height)} / Screen::Size();
  const Vector2 corner = (Screen::Size() / 2 + Vector2{box.min.x, -box.max.y}) * scale, size = box.Size() * scale;
  return {static_cast<int>(corner.x), static_cast<int>(corner.y), static_cast<int>(size.x), static_cast<int>(size.y)};
}

// Who has put the game away gets the screen's rest and lock back.
void Rest(bool on) {
  on ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
  Engine::Pause(on);
}

void Handle(const SDL_WindowEvent& event) {
  Renderer::DrawAnew();  // another window may have lain over this one
  switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: return FitToWindow();
    case SDL_WINDOWEVENT_DISPLAY_CHANGED: return KeepPaceWithScreen();
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN: return Rest(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN: return Rest(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED: return Engine::Focus(true);
    case SDL_WINDOWEVENT_FOCUS_LOST: return Engine::Focus(false);
  }
}

struct Shortcut {
  SDL_Keycode key;
  int with;  // these held; others don't count
  Input::Key meaning;
};
constexpr Shortcut shortcuts[] = {
    {SDLK_a, KMOD_CTRL, Input::Key::SelectAll},
    {SDLK_c, KMOD_CTRL, Input::Key::Copy},
    {SDLK_INSERT, KMOD_CTRL, Input::Key::Copy},
    {SDLK_x, KMOD_CTRL, Input::Key::Cut},
    {SDLK_DELETE, KMOD_SHIFT, Input::Key::Cut},
    {SDLK_v, KMOD_CTRL, Input::Key::Paste},
    {SDLK_INSERT, KMOD_SHIFT, Input::Key::Paste},
    {SDLK_LEFT, KMOD_CTRL, Input::Key::WordLeft},
    {SDLK_RIGHT, KMOD_CTRL, Input::Key::WordRight},
    {SDLK_ESCAPE, 0, Input::Key::Escape},
    {SDLK_AC_BACK, 0, Input::Key::Escape},
    {SDLK_RETURN, 0, Input::Key::Return},
    {SDLK_KP_ENTER, 0, Input::Key::Return},
    {SDLK_TAB, 0, Input::Key::Tab},
    {SDLK_BACKSPACE, 0, Input::Key::Backspace},
    {SDLK_DELETE, 0, Input::Key::Delete},
    {SDLK_LEFT, 0, Input::Key::Left},
    {SDLK_RIGHT, 0, Input::Key::Right},
    {SDLK_HOME, 0, Input::Key::Home},
    {SDLK_END, 0, Input::Key::End},
};

// Where letters aren't Latin, shortcuts lie where Latin ones would.
SDL_Keycode LatinKey(const SDL_Keysym& pressed) {
  const bool isOther = pressed.sym >= 0x80 && !(pressed.sym & SDLK_SCANCODE_MASK);
  const bool isLetter = pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z;
  return isOther && isLetter ? SDLK_a + (pressed.scancode - SDL_SCANCODE_A) : pressed.sym;
}

void Handle(const SDL_KeyboardEvent& event) {
  const bool down = event.type == SDL_KEYDOWN;
  const SDL_Keycode key = LatinKey(event.keysym);
  const int held = event.keysym.mod;
  window->isCommand = down && held & KMOD_CTRL && !(held & KMOD_ALT) && !(key & SDLK_SCANCODE_MASK);
  if (key == SDLK_F11 || ((key == SDLK_RETURN || key == SDLK_KP_ENTER) && held & KMOD_ALT)) {
    if (down && !event.repeat) FillScreen(!HasFlag(SDL_WINDOW_FULLSCREEN));
    return;
  }
  const auto shortcut = std::ranges::find_if(
      shortcuts, [&](const Shortcut& one) { return one.key == key && (one.with == 0 || held & one.with); });
  if (shortcut != std::end(shortcuts)) Input::FeedKey(shortcut->meaning, down, held & KMOD_SHIFT);
}

// Input methods open their lists beside the cursor. While nobody types they take no keys.
void FollowTyping() {
  const std::optional<Box> place = Input::TypingPlace();
  if (place.has_value() != (SDL_IsTextInputActive() == SDL_TRUE)) place ? SDL_StartTextInput() : SDL_StopTextInput();
  if (!place) return Input::FeedUnfinished({});
  const SDL_Rect area = ToWindow(*place);
  if (SDL_RectEquals(&area, &window->typingArea)) return;
  window->typingArea = area;
  SDL_SetTextInputRect(&area);
}

bool Start(const char* drivers) {
  SDL_SetHint(SDL_HINT_VIDEODRIVER, drivers);
  return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

bool HasScale() {
  constexpr int points = 100;
  SDL_Window* probe = SDL_CreateWindow("Lorvane", 0, 0, points, points, SDL_WINDOW_HIDDEN | SDL_WINDOW_ALLOW_HIGHDPI);
  int width = points, height = points;
  if (probe) SDL_GetWindowSizeInPixels(probe, &width, &height);
  SDL_DestroyWindow(probe);
  return width > points;
}

// On a desktop with a scale only Wayland's own windows are sharp. Elsewhere X11 is better, also there: it tells when
// the window was put away.
bool StartForWindow() {
  if (Start("wayland") && HasScale()) return true;
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  return Start("x11,wayland");
}

// The driver stays loaded when drawing ends: starting it takes long, and the next run may draw again.
bool LoadDriver(bool window) {
  static bool isLoaded = false;
  if (isLoaded) return true;
  if (!window) SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // nobody would read that Ctrl+C was pressed
  SDL_SetHint(SDL_HINT_APP_NAME, "Lorvane");                   // who keeps the screen awake, as the desktop tells it
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");        // else long unfinished texts come in pieces
  if (!(window ? StartForWindow() : Start("offscreen"))) return false;
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  isLoaded = SDL_GL_LoadLibrary(nullptr) == 0;
  return isLoaded;
}

// As large as the last one. The first one is as large as asked for, or as the desktop has room for it and its frame.
SDL_Window* MakeWindow(int width, int height) {
  SDL_Rect desktop{0, 0, width, height};
  SDL_GetDisplayUsableBounds(0, &desktop);
  int ownWidth = Preferences::GetInt(windowWidth), ownHeight = Preferences::GetInt(windowHeight);
  if (ownWidth <= 0 || ownHeight <= 0 || ownWidth > desktop.w || ownHeight > desktop.h) {
    const double share = std::min({1., 0.95 * desktop.w / width, 0.9 * desktop.h / height});
    ownWidth = static_cast<int>(share * width);
    ownHeight = static_cast<int>(share * height);
  }
  const unsigned look = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                        (Preferences::GetInt(isMaximized) ? SDL_WINDOW_MAXIMIZED : 0);
  SDL_Window* window =
      SDL_CreateWindow("Lorvane", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, ownWidth, ownHeight, look);
  if (window) SDL_SetWindowMinimumSize(window, 640, 360);  // smaller ones can't be read
  return window;
}

void ShowIcon(SDL_Window* window) {
  const Sprite* icon = Sprite::Find("point");
  if (!icon) return;
  PackedSheet sheet = Sprite::ReadSheet(icon->sheet);
  if (!sheet.Width()) return;
  const int left = static_cast<int>(icon->area.min.x), top = static_cast<int>(icon->area.min.y);
  const int width = static_cast<int>(icon->area.Size().x), height = static_cast<int>(icon->area.Size().y);
  Texture::Pixels pixels = sheet.Read(left, top, left + width, top + height);
  SDL_Surface* picture =
      SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, picture);
  SDL_FreeSurface(picture);
}

}  // namespace

bool Window::Open(bool isShown, int width, int height, std::string& error) {
  window = std::make_unique<WindowState>();
  window->isShown = isShown;
  if (LoadDriver(isShown))
    window->sdl = isShown ? MakeWindow(width, height) : SDL_CreateWindow("Lorvane", 0, 0, 1, 1, SDL_WINDOW_OPENGL);
  if (window->sdl) window->context = SDL_GL_CreateContext(window->sdl);
  if (!window->context) {
    error = SDL_WasInit(SDL_INIT_VIDEO) ? "Lorvane needs a graphics card and a driver with OpenGL ES 3.0."
                                        : "Lorvane needs a display.";
    error += std::string(" (") + SDL_GetError() + ")";
    Close();
    return false;
  }
  if (isShown) {
    ShowIcon(window->sdl);
    RememberPlace();
    if (Preferences::GetInt(fillsScreen)) FillScreen(true);
    FitToWindow();
    KeepPaceWithScreen();
  }
  return true;
}

void Window::Close() {
  if (window->isShown && window->context) SaveLook();
  if (window->context) SDL_GL_DeleteContext(window->context);
  if (window->sdl) SDL_DestroyWindow(window->sdl);
  window.reset();
}

bool Window::IsShown() { return window->isShown; }

void Window::ShowFrame() { SDL_GL_SwapWindow(window->sdl); }

void Window::ShowMessage(const std::string& text) {
  for (const int end : {SIGTERM, SIGINT}) std::signal(end, SIG_DFL);  // the box hears of neither
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Lorvane", text.c_str(), nullptr);
}

void Window::WaitForEvents(double seconds) {
  if (seconds > 0) SDL_WaitEventTimeout(nullptr, static_cast<int>(seconds * 1000));
}

bool Window::PollEvents() {
  FollowTyping();
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    Renderer::Wake();
    switch (event.type) {
      case SDL_QUIT: return false;
      case SDL_WINDOWEVENT: Handle(event.window); break;
      case SDL_KEYDOWN:
      case SDL_KEYUP: Handle(event.key); break;
      case SDL_TEXTINPUT:
        if (!window->isCommand) Input::FeedText(event.text.text);
        break;
      case SDL_TEXTEDITING: Input::FeedUnfinished({event.edit.text, event.edit.start}); break;
      case SDL_TEXTEDITING_EXT:
        Input::FeedUnfinished({event.editExt.text, event.editExt.start});
        SDL_free(event.editExt.text);
        break;
      case SDL_MOUSEWHEEL: Input::FeedWheel(event.wheel.preciseY); break;
      case SDL_MOUSEMOTION:
        Input::FeedPointer(ToCanvas(event.motion.x, event.motion.y), event.motion.state & SDL_BUTTON_LMASK);
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
          Input::FeedPointer(ToCanvas(event.button.x, event.button.y), event.type == SDL_MOUSEBUTTONDOWN);
        break;
    }
  }
  return true;
}

double Window::FrameTime() { return window->frameTime; }
