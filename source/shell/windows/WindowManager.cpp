/*
 * Keeps the open windows in controllersList, bottom first, with activeController for the one on
 * top. Opening builds a window from its template, hands it its data, puts it at the end of the
 * list and tells the old and the new top through the WindowBase hooks. Closing takes it off the
 * list first; OnClosed follows after the animation, if there is one, and brings back the window
 * below or hides the backdrops. In between, activeController can still name a window that the list
 * no longer has, so it matters which of the two a method asks.
 */
#include "shell/windows/WindowManager.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Templates.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WClaimReward.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowControllerEscapeInterceptor.h"
#include "vaza/dialogues/DialogueManager.h"

template struct Registered<WindowManager>;

// Needs Core and its windowManager to exist already; neither is checked here.
WindowManager& Windows() { return *Core::Instance()->windowManager; }

namespace {

// A window may have no logic of its own.
template <class Hook>
void Call(const WindowController& controller, Hook hook) {
  // A pointer to a virtual method still reaches the override in the window's own class.
  if (auto* window = controller.object->Get<WindowBase>()) (window->*hook)();
}

void Tell(const char* event) {
  if (DialogueManager* dialogues = Core::Instance()->dialogueManager) dialogues->DialogueEvent(event);
}

// Takes the taps on all that lies below.
SceneObject* MakeBackdrop(SceneObject* canvas) {
  SceneObject* backdrop = Templates::Make("Common/Dimmer", canvas);
  backdrop->name = "Black BG";
  backdrop->SetActive(false);
  return backdrop;
}

constexpr float darkness = 0.7f;

// It darkens while its window comes, and lightens while the last one goes.
void Darken(SceneObject* backdrop, float delay = 0) {
  // Only a hidden backdrop starts out clear. Below a second window it is dark already, and
  // starting over would let the screen flash.
  if (!backdrop->IsActive()) backdrop->Get<Image>()->color.a = 0;
  backdrop->SetActive(true);
  backdrop->PutLast();
  // Ends a Lighten that still runs, or the two would pull the same alpha to 0 and to 0.7.
  Tweens::Kill(backdrop);
  TweenAlpha(backdrop, darkness, 0.15f).Delay(delay).RealTime().Id("global");
}

void Lighten(SceneObject* backdrop) {
  Tweens::Kill(backdrop);
  TweenAlpha(backdrop, 0, 0.15f).RealTime().Id("global");
}

}  // namespace

void WindowManager::OnCreate() {
  const Core& core = *Core::Instance();
  // Each canvas gets its own, so that a window on either can have the dark right below it.
  blackBG = MakeBackdrop(core.overlayCanvas);
  secondBlackBG = MakeBackdrop(core.secondOverlayCanvas);
}

// While a window is open, Escape is for that window alone.
void WindowManager::OnFrame() {
  // The claim comes last, so a press is asked for only when there is a window to have it.
  if (Core::Instance()->BlockInput() || !activeController || !Input::ClaimEscape()) return;
  // A press while the window moves is claimed and dropped: it can't close one that is still coming
  // or already going.
  if (activeController->IsTweening()) return;
  AudioManager::PlayEffect("button_click");
  const auto* interceptor = activeController->object->Get<WindowControllerEscapeInterceptor>();
  // An interceptor that is switched off doesn't count, and the window closes as usual.
  if (interceptor && interceptor->IsActiveAndEnabled()) return interceptor->OnEscapePressed();
  if (activeController->closableByPressingBack) CloseActiveWindow();
}

bool WindowManager::ClaimEscape() const {
  const Core& core = *Core::Instance();
  return !core.BlockInput() && !core.isLoadingScene && !CurrentActiveWindow() && Input::ClaimEscape();
}

// --- Opening

SceneObject* WindowManager::ShowWindow(std::string_view path, std::any data, bool useAnim, Callback<> activatedAction,
                                       SceneObject* overlayCanvas) {
  const std::string templatePath = "Windows/" + std::string(path);
  if (!Templates::Find(templatePath))
    return Log::Error("[WindowManager] There is no window " + std::string(path)), nullptr;
  SceneObject* window = Templates::Make(templatePath);
  // The last part of the path becomes the name: "AllScene/WInfo" gives "WInfo". Without a slash
  // rfind gives npos, which plus 1 wraps to 0 and keeps the whole path.
  window->name = path.substr(path.rfind('/') + 1);
  window->SetActive(true);
  // The data has to be in before the other ShowWindow calls OnWindowActivated.
  if (auto* logic = window->Get<WindowBase>(); logic && data.has_value()) logic->InitWithData(data);
  if (auto* controller = window->Get<WindowController>())
    ShowWindow(controller, {}, useAnim, std::move(activatedAction), overlayCanvas);
  else
    Log::Error("[WindowManager] " + templatePath + " has no WindowController");
  return window;
}

void WindowManager::ShowWindow(WindowController* controller, Vector2 position, bool useAnim, Callback<> activatedAction,
                               SceneObject* overlayCanvas) {
  SceneObject* mainCanvas = Core::Instance()->overlayCanvas;
  SceneObject* canvas = overlayCanvas ? overlayCanvas : mainCanvas;
  controller->object->SetParent(canvas, SceneObject::Keeping::Local);
  // The window on top isn't opened twice: it only moves to the canvas asked for, and
  // activatedAction isn't run.
  if (controller == activeController) return;
  if (TooltipManager* tooltips = Core::Instance()->tooltipManager) {
    tooltips->HideTooltipImmediately();
    tooltips->EndGains();
  }
  // If the other one was on top, closing it first brings back the window below, which is then
  // deactivated again a few lines on.
  if (controller->isSingle) CloseOther(*controller);
  // Over a window that takes taps during a talk, an answer has to be possible, too.
  const bool isNew = std::erase(controllersList, controller) == 0;
  if (isNew && activeController && activeController->object->layer == "Unblockable")
    Core::Instance()->SetUnblockableObject(controller->object);
  // The erase above took out an older entry, so a window is listed once and now stands last, which
  // is on top.
  controllersList.push_back(controller);
  if (activeController) Call(*activeController, &WindowBase::OnWindowDeactivated);
  activeController = controller;

  // The backdrop lies right below the new window and dims all older ones.
  if (controller->darkens) Darken(canvas == mainCanvas ? blackBG : secondBlackBG, controller->delay);
  // After Darken, which puts the backdrop last: the other way round it would cover the window.
  controller->object->PutLast();
  controller->object->SetActive(true);
  Call(*controller, &WindowBase::OnWindowActivated);

  // Without animation OnWindowOpen isn't called; OnWindowReactivated comes instead, after
  // activatedAction. OnClosed takes this way to bring back an older window.
  if (!useAnim) {
    Tell("window_opened");
    activatedAction();
    return Call(*controller, &WindowBase::OnWindowReactivated);
  }
  if (!controller->sound.empty()) AudioManager::PlayEffect(controller->sound);
  controller->AnimateShowWindow(position, [controller, activatedAction] {
    Call(*controller, &WindowBase::OnWindowOpen);
    Tell("window_opened");
    activatedAction();
  });
}

// Players lead to their team, and teams to their players.
void WindowManager::CloseOther(const WindowController& controller) {
  const auto other = std::ranges::find_if(controllersList, [&](const auto& each) {
    return each != &controller && each->object->name == controller.object->name;
  });
  // Without animation, so the old one is off the list and hidden before the new one goes in.
  if (other != controllersList.end()) CloseWindow(*other, false);
}

// --- Closing

void WindowManager::CloseWindow(WindowController* controller, bool useAnim, bool destroyOnClose,
                                Callback<> deactivatedAction) {
  // Off the list before any animation: a second call while the window still moves ends here, and
  // its action isn't run.
  if (std::erase(controllersList, controller) == 0)
    return Log::Warning("WindowManager.RemoveFromManager(controller) : Manager does not have this controler of " +
                        controller->object->name + " by pass any WindowManager closing codes");
  // The action runs before the destruction, so it still finds the window there.
  const auto onDeactivated = [controller, destroyOnClose, deactivatedAction] {
    deactivatedAction();
    if (destroyOnClose) controller->object->Destroy();
  };
  // Only the last window takes the dark with it; as long as others are left, it stays for them.
  if (useAnim && controllersList.empty()) Lighten(blackBG);
  if (useAnim) return controller->AnimateCloseWindow([this, controller] { OnClosed(*controller); }, onDeactivated);
  // The same order that AnimateCloseWindow keeps: OnClosed, then hidden, then onDeactivated.
  OnClosed(*controller);
  controller->object->SetActive(false);
  onDeactivated();
}

// With A below B, closing B calls OnWindowDeactivated on B, OnWindowActivated and
// OnWindowReactivated on A, and then OnWindowClosed on B. The last window gets no
// OnWindowDeactivated. If another window came on top while this one was closing, activeController
// has moved on, and just the hook and the event are left to do.
void WindowManager::OnClosed(WindowController& controller) {
  if (activeController == &controller) {
    if (controllersList.empty()) {
      activeController = nullptr;
      blackBG->SetActive(false);
      secondBlackBG->SetActive(false);
    } else {
      ShowWindow(controllersList.back(), {}, false);
    }
  }
  Call(controller, &WindowBase::OnWindowClosed);
  Tell("window_closed");
}

void WindowManager::CloseActiveWindow(bool useAnim, Callback<> closedAction) {
  // While the top window closes with animation it is still activeController but off the list, so
  // asking again doesn't close the next one below.
  if (activeController) CloseWindow(activeController, useAnim, true, std::move(closedAction));
}

// What a closing window opens stays: it may open itself again.
void WindowManager::CloseAllWindow() {
  // With A, B and C open, C goes first. If its hook opens D, the list is A, B, D; left goes on to
  // 1 and 0, which closes B and A, and D stays. The check is for hooks that close others
  // themselves and shorten the list.
  for (std::size_t left = controllersList.size(); left-- > 0;)
    if (left < controllersList.size()) CloseWindow(controllersList[left], false);
}

// --- Questions

SceneObject* WindowManager::CurrentActiveWindow() const {
  return activeController ? activeController->object : nullptr;
}

bool WindowManager::IsWindowCurrentlyActive(std::string_view windowName) const {
  // The name is without its folder, as ShowWindow cut it from the path.
  return activeController && activeController->object->name == windowName;
}

const SceneObject& WindowManager::OverlayCanvas() { return *Core::Instance()->overlayCanvas; }

bool WindowManager::ClearsHome() const {
  // Asks the list and not activeController: a window below others counts, and one that has begun
  // to close no longer does.
  return std::ranges::any_of(controllersList, [](const auto& window) { return window && window->clearsHome; });
}

SceneObject* WindowManager::ShowBackdrop() {
  Darken(blackBG);
  return blackBG;
}

void WindowManager::HideBackdrop() {
  // An open or closing window may still need the backdrop; OnClosed hides it after the last.
  if (!activeController) blackBG->SetActive(false);
}

void WindowManager::HideOverlayCanvas(SceneObject* canvas) {
  // The canvas stays active, so this only makes it unseen and lets touches through.
  auto* group = canvas->GetOrAdd<CanvasGroup>();
  group->alpha = 0;
  group->blocksTouches = false;
}

void WindowManager::ShowOverlayCanvas(SceneObject* canvas) {
  auto* group = canvas->GetOrAdd<CanvasGroup>();
  group->alpha = 1;
  group->blocksTouches = true;
}

// --- The windows that are opened most

WInfo* WindowManager::ShowInfo(const WInfoData& info, Callback<> closedAction) {
  auto* window = ShowWindow("AllScene/WInfo", info)->Get<WInfo>();
  // Set after the opening: InitWithData and OnWindowActivated have already run and can't count on
  // it.
  window->closedAction = std::move(closedAction);
  return window;
}

WInfo* WindowManager::ShowNoData(Callback<> closedAction) {
  return ShowInfo({.title = outside->translate("error", "Error"),
                   .message = outside->translate("failed_retrieving_data", "Failed retrieving data")},
                  std::move(closedAction));
}

WLoading* WindowManager::ShowLoading(std::string_view message) {
  // std::any gives back only the exact type that was put in, so this has to be a string and not
  // the string_view.
  return ShowWindow("AllScene/WLoading", std::string(message))->Get<WLoading>();
}

void WindowManager::ShowLinkedSocialAccountWindow() {
  ShowInfo({.message = outside->translate("newly_linked_fb", "Your account is linked to the game now."),
            .posButtonText = outside->translate("open_mail", "Open mail"),
            .posAction = [] { Windows().ShowWindow("Decor/WInbox"); },
            .hasCloseButton = true});
}

void WindowManager::ShowAlreadyLinkedSocialAccountWindow() {
  ShowInfo({.message = outside->translate("already_linked_fb", "This account was linked to the game before."),
            .posButtonText = outside->translate("contact_us", "Contact us"),
            .posAction = [] { Core::Instance()->ReportProblem(); },
            .hasCloseButton = true});
}

WClaimReward* WindowManager::ShowClaimReward(WClaimRewardData claim, Callback<> claimAction, Callback<> closedAction,
                                             bool hasCloseButton) {
  // claim is this method's own copy, so the caller's keeps its empty title.
  if (claim.title.empty()) claim.title = outside->translate("congratulations", "Congratulations");
  auto* window = ShowWindow("AllScene/WClaimReward", claim)->Get<WClaimReward>();
  window->claimAction = std::move(claimAction);
  window->closedAction = std::move(closedAction);
  window->closeButton->object->SetActive(hasCloseButton);
  return window;
}
