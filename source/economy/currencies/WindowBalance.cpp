/*
 * Gives a window its own counter for as long as the component is enabled. OnEnable makes one
 * unless a lasting counter above the dark ground is already bound, and OnFrame slides it out while
 * another is bound and back in afterwards. OnDisable either lets a running count finish or gives
 * the place back and removes the counter.
 */
#include "economy/currencies/WindowBalance.h"

#include <utility>

#include "economy/currencies/GlobalPanelBase.h"
#include "economy/currencies/GlobalPanelController.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "foundation/SaveManager.h"
#include "shell/PanelController.h"

template struct Registered<WindowBalance>;

void WindowBalance::Describe(Fields& f) { f("type", type)("opensAt", opensAt)("isAlone", isAlone); }

// One is enough for windows that lie on each other.
void WindowBalance::OnEnable() {
  GlobalPanelBase* currency = GlobalPanelBase::Of(type);
  if (!currency || SaveManager::publicData().currentLevelPlayed < opensAt) return;
  const GlobalPanelController* bound = currency->Panel();
  if (!bound || !bound->isAboveBlackBG || bound->isTemporaryWidget) shown = currency->ShowPanelAboveWindows(isAlone);
}

void WindowBalance::OnFrame() {
  if (!shown) return;
  const GlobalPanelController* bound = GlobalPanelBase::Of(type)->Panel();
  const bool hasOther = bound && bound != shown;
  // A slide starts only in the frame in which the state flips, not again in each frame after it.
  if (std::exchange(isCovered, hasOther) == hasOther) return;
  auto* panel = shown->object->Get<PanelController>();
  hasOther ? panel->TweenOut() : panel->TweenIn();
}

void WindowBalance::OnDisable() {
  GlobalPanelBase* currency = GlobalPanelBase::Of(type);
  if (!shown || !currency) return;
  // It counts to its end, then goes by itself.
  if (currency->Panel() == shown && shown->IsBusy()) {
    shown->isTemporaryWidget = true;
    return;
  }
  // Binds the newest fallback, if there is one, so the check below sees whether another counter
  // takes over.
  if (currency->Panel() == shown) currency->SetPanelToNull(true);
  // Another one comes to the same place.
  currency->Panel() ? shown->object->Destroy() : shown->Leave();
}
