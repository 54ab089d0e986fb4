#pragma once

#include <any>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/SceneObject.h"
#include "engine/Vector2.h"

class WClaimReward;
class WInfo;
class WLoading;
class WindowController;
struct WClaimRewardData;
struct WInfoData;

// The stack of open windows over a dimmed background. The back key closes the top one.
class WindowManager final : public Component {
 public:
  void OnCreate() override;
  void OnFrame() override;

  // Opens a new window from the template "Windows/" + path, on top. Gives its root object; none, and
  // a line in the log, when there is no such template.
  SceneObject* ShowWindow(std::string_view path, std::any data = {}, bool useAnim = true,
                          Callback<> activatedAction = {}, SceneObject* overlayCanvas = nullptr);
  // Brings an existing window to the top.
  void ShowWindow(WindowController* controller, Vector2 position = {}, bool useAnim = true,
                  Callback<> activatedAction = {}, SceneObject* overlayCanvas = nullptr);
  void CloseWindow(WindowController* controller, bool useAnim = true, bool destroyOnClose = true,
                   Callback<> deactivatedAction = {});
  void CloseActiveWindow(bool useAnim = true, Callback<> closedAction = {});
  // All at once and without animation, newest first.
  void CloseAllWindow();

  // A window that closes counts until it is gone.
  SceneObject* CurrentActiveWindow() const;
  // Escape for what lies on the screen itself: true when it was pressed, no window is open, and taps would count there.
  bool ClaimEscape() const;
  bool IsWindowCurrentlyActive(std::string_view windowName) const;
  // The first T on or below any open window, for rows and pages that look for theirs.
  template <class T>
  T* GetWindowController() const {
    return OverlayCanvas().GetBelow<T>(true);
  }
  // One is open that takes the whole screen.
  bool ClearsHome() const;
  // The dark ground below the windows, for what needs one without being a window.
  SceneObject* ShowBackdrop();
  void HideBackdrop();
  static void HideOverlayCanvas(SceneObject* canvas);
  static void ShowOverlayCanvas(SceneObject* canvas);

  // --- The windows that are opened most
  WInfo* ShowInfo(const WInfoData& info, Callback<> closedAction = {});
  // Something couldn't be fetched.
  WInfo* ShowNoData(Callback<> closedAction = {});
  WLoading* ShowLoading(std::string_view message);
  void ShowLinkedSocialAccountWindow();
  void ShowAlreadyLinkedSocialAccountWindow();
  // An empty title congratulates.
  WClaimReward* ShowClaimReward(WClaimRewardData claim, Callback<> claimAction = {}, Callback<> closedAction = {},
                                bool hasCloseButton = false);

 private:
  static const SceneObject& OverlayCanvas();
  void CloseOther(const WindowController& controller);
  void OnClosed(WindowController& controller);

  Ref<SceneObject> blackBG;
  Ref<SceneObject> secondBlackBG;
  std::vector<Ref<WindowController>> controllersList;  // bottom first
  Ref<WindowController> activeController;
};

WindowManager& Windows();
