/*
 * Looks every four seconds for a save that failed and tries it again. It runs in real time, so a
 * paused game doesn't stop it.
 */
#include "shell/SaveWatch.h"

#include "engine/Classes.h"
#include "engine/Tween.h"
#include "foundation/FailedSave.h"
#include "foundation/Outside.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"

template struct Registered<SaveWatch>;

void SaveWatch::OnFirstFrame() {
  Repeat(this, 4, 4, [this] { Look(); }).RealTime().Id("global");
}

void SaveWatch::Look() {
  if (!FailedSave::Exists()) return;
  FailedSave::Retry();
  // Asked after the retry, so that an open window holds back only the message.
  if (Windows().CurrentActiveWindow()) return;  // it would cover what that says
  const std::string text = outside->translate("save_failed", "Your game can't be saved. Is the disk full?");
  Tooltips().ShowGotSomethingText(text, {}, {}, 56, 3, true, 1600);
}
