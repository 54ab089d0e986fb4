/*
 * Answers each call as if no window existed: the hooks do nothing, ShowWindow and ShowInfo give
 * null and run none of their callbacks, and no name counts as active. Callers have to expect a
 * null window.
 */
#include "shell/WindowManager.h"

#include "engine/Classes.h"

static const Registered<WindowManager> registered;

// No window is shown yet.
void WindowManager::OnCreate() {}
void WindowManager::OnFrame() {}
SceneObject* WindowManager::ShowWindow(std::string_view, std::any, bool, Callback<>, SceneObject*) { return nullptr; }
SceneObject* WindowManager::CurrentActiveWindow() const { return nullptr; }
bool WindowManager::IsWindowCurrentlyActive(std::string_view) const { return false; }
void WindowManager::CloseAllWindow() {}
SceneObject* WindowManager::ShowInfo(std::string, std::string, std::string, std::string, Callback<>, Callback<>,
                                     Callback<>, bool, bool) {
  return nullptr;
}
