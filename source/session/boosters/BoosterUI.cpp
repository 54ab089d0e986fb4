/*
 * Shows and hides the banner of the armed booster and turns a button into the one that cancels.
 * SetMessage reads the session's mBooster, so a booster has to be armed before it is called. Show
 * and Hide hold isAnimating while their clips play. SetCancelBtn remembers the action, target and
 * canvas of one button, so ResetCancelBtn has to give them back before another button is set.
 */
#include "session/boosters/BoosterUI.h"

#include <algorithm>

#include "board/SessionInfo.h"
#include "economy/boosters/AmuletsManager.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "session/SessionAssistant.h"
#include "session/boosters/BoosterAssistant.h"
#include "session/boosters/BoosterButton.h"
#include "shell/TooltipManager.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"

template struct Registered<BoosterUI>;

void BoosterUI::Describe(Fields& f) {
  f("icon", icon)("titleText", titleText)("text", text);
  f.Operation<&BoosterUI::Cancel>("Cancel", this);
}

void BoosterUI::OnCreate() { anim = object->Get<ClipPlayer>(); }

// The back key puts the booster back too.
void BoosterUI::OnFrame() {
  if (Windows().ClaimEscape()) Cancel();
}

void BoosterUI::SetMessage(std::string_view message) {
  const IBooster& booster = *SessionInfo::current->mBooster;
  titleText->SetText(Amulets().GetName(static_cast<int>(booster.itemID)));
  icon->sprite = booster.icon;
  text->SetText(message);
}

Routine<> BoosterUI::Show() {
  isAnimating = true;
  Tooltips().HideTooltipImmediately();  // that of a counter would lie over it
  object->SetActive(true);
  Utilities::CheckArabicMultiline(text);
  co_await Play("BoosterInfoShow");
  isAnimating = false;
}

Routine<> BoosterUI::Hide() {
  isAnimating = true;
  co_await Play("BoosterInfoHide");
  // The session goes on only after the clip has ended. Its assistant may be gone by then, hence
  // the check.
  if (SessionAssistant::main) SessionAssistant::main->paused = false;
  object->SetActive(false);
  isAnimating = false;
}

Routine<> BoosterUI::Play(std::string clip) {
  anim->realTime = true;
  anim->Play(clip);
  // Also ends when the player of the clip is destroyed during the wait. The name is copied into
  // the condition, which is asked again later.
  co_await While([this, clip] { return anim && anim->IsPlaying(clip); });
}

// --- The button that cancels

// It lies over the dark ground until it is a booster's button again.
void BoosterUI::SetCancelBtn(Button* button) {
  cancel = button;
  auto* canvas = button->object->Get<Canvas>();
  // Decides how ResetCancelBtn undoes this: a canvas that was there gets its old layer back, while
  // one added here is destroyed and its remembered layer goes unused.
  hadCanvas = canvas != nullptr;
  if (!canvas) canvas = button->object->Add<Canvas>();
  cancelBtnPrevLayer = canvas->sortingLayer;
  canvas->overrideSorting = true;
  canvas->sortingLayer = SortingLayer::TopLayerCanvas;
  canvas->sortingOrder = 1;
  // "Cancel" is the name under which Describe registers the operation, and the target set next is
  // this component. The two have to change together, or the tap would look for the operation on
  // the wrong component.
  cancelBtnPrevAction = std::exchange(button->calls, "Cancel");
  cancelBtnPrevTarget = std::exchange(button->target, Ref<Component>(this));
  if (auto* booster = button->object->Get<BoosterButton>()) booster->ShowAsCancel(true);
}

void BoosterUI::ResetCancelBtn() {
  // Without a borrowed button there is nothing to undo, so a second call does no harm.
  if (!cancel) return;
  auto* canvas = cancel->object->Get<Canvas>();
  if (hadCanvas)
    canvas->sortingLayer = cancelBtnPrevLayer;
  else
    canvas->Destroy();
  cancel->calls = cancelBtnPrevAction;
  cancel->target = cancelBtnPrevTarget;
  // Has to come before cancel is cleared, because it reaches the booster's button through it.
  HideCancelSign();
  cancel = nullptr;
}

void BoosterUI::HideCancelSign() const {
  if (auto* booster = cancel ? cancel->object->Get<BoosterButton>() : nullptr) booster->ShowAsCancel(false);
}

void BoosterUI::Cancel() {
  using enum DialogueID;
  const DialogueManager& dialogues = Dialogues();
  const auto isShowing = [&dialogues](DialogueID lesson) { return dialogues.IsDialogueShowing(lesson); };
  // The back key comes through here as well, so it can't end one of these four lessons' boosters
  // either.
  if (std::ranges::none_of(std::initializer_list<DialogueID>{Game_Hammer_Tutorial, Game_Saw_Tutorial,
                                                             Game_Trawel_Tutorial, Game_Shuffle_Tutorial},
                           isShowing))
    BoosterAssistant::main->Cancel();
}
