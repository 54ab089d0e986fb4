/*
 * Plays a clip when the window opens and ignores buttons until it has run out. A press then closes
 * the window and passes on LeadToPlay, which brings the home's panels back, puts away the
 * furniture choice and may check the arrow at the play button. The text is replaced once, on the
 * first frame, for players past normal leveling.
 */
#include "vaza/home/WCoreLoop.h"

#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<WCoreLoop>;

void WCoreLoop::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("contentAnimation", contentAnimation)("text", text);
}

void WCoreLoop::OnFirstFrame() {
  if (LevelData::Instance()->HasPassedNormalLeveling())
    SetText(*text, outside->translate("core_loop_text_at_the_end",
                                      "Coins now come from star boxes, gifts, the wheel and tournaments!"));
}

void WCoreLoop::OnWindowOpen() {
  hasOpened = true;
  contentAnimation->Play("CoreLoopAnim");
}

// Until OnWindowOpen has run the clip isn't playing yet, so IsPlaying alone would let an early
// press through.
bool WCoreLoop::IsAnimating() const { return !hasOpened || contentAnimation->IsPlaying(); }

void WCoreLoop::OnButtonClick(std::string_view) {
  if (IsAnimating()) return;
  Core& core = *Core::Instance();
  Windows().CloseActiveWindow(true, {&core, &WCoreLoop::LeadToPlay});
}

void WCoreLoop::LeadToPlay() {
  DecorSceneController* home = DecorSceneController::Find();
  if (!home) return;
  home->TweenInAllPanel();
  home->decorShopManager->HideDecorSelection(true, true);
  home->decorShopManager->ShowDecorBubbleAndLine();
  // Won levels always bring coupons.
  if (ClientRoomData::Instance().isSeasonalRoom() || !LevelData::Instance()->HasPassedNormalLeveling())
    home->CheckPlayButtonArrow();
}
