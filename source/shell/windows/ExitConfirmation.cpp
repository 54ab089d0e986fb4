/*
 * Asks whether to leave the game when escape is pressed and the window manager grants the claim to
 * it.
 */
#include "shell/windows/ExitConfirmation.h"

#include "engine/Classes.h"
#include "engine/Engine.h"
#include "foundation/Outside.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

template struct Registered<ExitConfirmation>;

void ExitConfirmation::OnLateFrame() {
  // Without a claim nothing happens, or the question would come up in every frame.
  if (!Windows().ClaimEscape()) return;
  Tooltips().HideTooltipImmediately();
  Ask();
}

void ExitConfirmation::Ask() {
  // Only "Yes" has an action; "No" brings none of its own, so the game goes on.
  Windows().ShowInfo({.title = outside->translate("exit_game", "Exit"),
                      .message = outside->translate("confirm_exit", "Do you want to leave the game?"),
                      .posButtonText = outside->translate("yes", "Yes"),
                      .negButtonText = outside->translate("no", "No"),
                      .posAction = [] { Engine::Quit(); }});
}
