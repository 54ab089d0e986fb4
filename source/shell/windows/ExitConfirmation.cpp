#include "shell/windows/ExitConfirmation.h"

#include "engine/Classes.h"
#include "engine/Engine.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

template struct Registered<ExitConfirmation>;

void ExitConfirmation::OnLateFrame() {
  const Core& core = *Core::Instance();
  if (!core.windowManager->ClaimEscape()) return;
  core.tooltipManager->HideTooltipImmediately();
  Ask();
}

void ExitConfirmation::Ask() {
  Core::Instance()->windowManager->ShowInfo(
      {.title = outside->translate("exit_game", "Exit"),
       .message = outside->translate("confirm_exit", "Do you want to leave the game?"),
       .posButtonText = outside->translate("yes", "Yes"),
       .negButtonText = outside->translate("no", "No"),
       .posAction = [] { Engine::Quit(); }});
}
