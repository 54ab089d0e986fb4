#include "vaza/home/WCoreLoop.h"

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<WCoreLoop>;

void WCoreLoop::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("contentAnimation", contentAnimation);
}

void WCoreLoop::OnWindowOpen() {
  hasOpened = true;
  contentAnimation->Play("CoreLoopAnim");
}

bool WCoreLoop::IsAnimating() const { return !hasOpened || contentAnimation->IsPlaying(); }

void WCoreLoop::OnButtonClick(std::string_view) {
  if (IsAnimating()) return;
  Core& core = *Core::Instance();
  core.windowManager->CloseActiveWindow(true, {&core, &WCoreLoop::LeadToPlay});
}

void WCoreLoop::LeadToPlay() {
  DecorSceneController* home = DecorSceneController::Find();
  if (!home) return;
  home->TweenInAllPanel();
  home->decorShopManager->HideDecorSelection(true, true);
  home->decorShopManager->ShowDecorBubbleAndLine();
  home->CheckPlayButtonArrow();
}
