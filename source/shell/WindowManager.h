#pragma once

#include <any>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Vector2.h"

class WindowController;
struct RegularData;

// The stack of open windows over a dimmed background. The back key closes the top one.
class WindowManager final : public Component {
 public:
  void OnCreate() override;
  void OnFrame() override;

  // Opens a new window from the template "Windows/" + path, on top. Gives its root object.
  SceneObject* ShowWindow(std::string_view path, std::any data = {}, bool useAnim = true, Callback<> activatedAction = {},
                          SceneObject* overlayCanvas = nullptr);
  // Brings an existing window to the top.
  void ShowWindow(WindowController* controller, Vector2 position = {}, bool useAnim = true, Callback<> activatedAction = {},
                  SceneObject* overlayCanvas = nullptr);
  void CloseWindow(WindowController* controller, bool useAnim = true, bool destroyOnClose = true, Callback<> deactivatedAction = {});
  void CloseActiveWindow(bool useAnim = true, Callback<> closedAction = {});
  // All at once and without animation, newest first.
  void CloseAllWindow();

  SceneObject* CurrentActiveWindow() const;
  bool IsWindowCurrentlyActive(std::string_view windowName) const;
  void HideOverlayCanvas(SceneObject* canvas);
  void ShowOverlayCanvas(SceneObject* canvas);

  // --- The windows that are opened most
  SceneObject* ShowInfo(std::string title, std::string message, std::string posButtonText = {}, std::string negButtonText = {},
                        Callback<> posAction = {}, Callback<> negAction = {}, Callback<> closedAction = {},
                        bool closeableByPressingBack = true, bool hasCloseButton = false);
  SceneObject* ShowLoading(std::string text = {});
  SceneObject* ShowClaimReward(std::string title, std::vector<RegularData> rewards, std::string actionType = {},
                               Callback<> claimAction = {}, Callback<> closedAction = {}, bool hasCloseButton = false);

  Ref<SceneObject> blackBG;
  Ref<SceneObject> secondBlackBG;

 private:
  void OnWindowShowAnimationCompleted(WindowController* controller, bool sendOpenedMessage);
  void OnWindowCloseAnimationCompleted(WindowController* controller);

  std::vector<Ref<WindowController>> controllersList;  // bottom first
  Ref<WindowController> activeController;
};
