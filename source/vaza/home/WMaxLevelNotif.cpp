/*
 * Holds the player's tick in the window while it is open and writes it to the save only in
 * OnWindowClosed. The button "ok" closes the window and then presses play in the home, if there is
 * one.
 */
#include "vaza/home/WMaxLevelNotif.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<WMaxLevelNotif>;

void WMaxLevelNotif::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("checkIcon", checkIcon);
}

void WMaxLevelNotif::OnFirstFrame() { checkIcon->SetActive(disableChecked); }

void WMaxLevelNotif::OnButtonClick(std::string_view name) {
  if (name == "check") checkIcon->SetActive(disableChecked = !disableChecked);
  if (name != "ok") return;
  Core& core = *Core::Instance();
  Windows().CloseActiveWindow(true, {&core, [] {
                                       if (auto* home = DecorSceneController::Find()) home->OnButtonClicked("play");
                                     }});
}

void WMaxLevelNotif::OnWindowClosed() {
  // Without a tick the save is left as it is, so false is never written here.
  if (!disableChecked) return;
  bool& choice = SaveManager::privateData().dontShowMaxLevelNotif;
  choice = true;
  SaveManager::SaveGame();
}
