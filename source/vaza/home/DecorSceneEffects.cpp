// What flies and points at home.

#include "engine/Camera.h"
#include "engine/ParticleSystem.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Tween.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorController.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButtons.h"
#include "vaza/home/LevelStar.h"
#include "vaza/home/ShootParticleAnim.h"
#include "vaza/prestige/PrestigeManager.h"
#include "vaza/prestige/PrestigePanelController.h"

// --- A new star flies into its box

Routine<> DecorSceneController::ShowEarnedStar() {
  // Input stays blocked through the flight and both box tweens, until the last line.
  SetBusy(true);
  const Ref<SceneObject> star = Templates::Make("Effects/EarnStarAnim", uiCanvasRT);
  const Ref<SceneObject> box = buttons->Get("Star Box");
  LevelStar::Instance().ShowStarAnim(*star, playButton->Position(), box->Position());
  // EarnStarAnim destroys its object at the end of the flight. The Ref then turns false, and that
  // is the sign of arrival.
  co_await Until([star] { return !star; });
  co_await TweenScale(box, 1.2f, 0.2f);
  co_await TweenScale(box, 1, 0.1f);
  // The views are refreshed after the star has landed and the box has settled, so a new number
  // doesn't come before its star.
  UpdateView();
  SetBusy(false);
}

// While something flies, nothing can be pressed.
void DecorSceneController::SetBusy(bool isBusy) {
  blockClick = isBusy;
  // When a routine ends while a dialogue is up, the shell's input stays blocked although
  // blockClick is already false.
  Core::Instance()->SetBlockInput(isBusy || Dialogues().IsShowing());
}

// --- The first piece of furniture of each kind makes the room more comfortable

Routine<> DecorSceneController::AnimateEarnedPrestige(int category, Callback<> onComplete) {
  SetBusy(true);
  // A panel that still slides in would give the sparks a wrong target, as both ends of their path
  // are read once, below.
  co_await While([this] { return isUIAnimatingIn; });
  auto* sparks = Templates::Make("Effects/Prestige Particle")->Get<ShootParticleAnim>();
  sparks->SetSourceAndTarget(decorController->GetSpritePosition(category),
                             Camera::Main()->PlaceOf(*prestigePanel->object));
  // The panel's number catches up inside this callback. onComplete comes last, when input is free
  // again and the dialogue event has been sent.
  sparks->Play({this, [this, onComplete] {
                  prestigePanel->UpdateValueToActualTotalValue();
                  SetBusy(false);
                  Dialogues().DialogueEvent("prestige_filled");
                  onComplete();
                }});
  // The point is added as soon as Play returns, without waiting for the callback.
  Prestige().Add(1);
}

// --- As long as somebody speaks of a success

Routine<> DecorSceneController::ShowConfetti() {
  const Ref<SceneObject> confetti = object->Find("Confetti");
  confetti->SetActive(true);
  co_await While([] { return Dialogues().IsShowing(); });
  // The object itself is left active here, so that pieces already in the air aren't cut off.
  for (ParticleSystem* stream : confetti->GetAllBelow<ParticleSystem>()) stream->StopEmitting();
}

// --- The hand that shows a newcomer the play button

void DecorSceneController::CheckPlayButtonArrow() {
  // A hidden play button returns before the flag is set, so a later call can still start the
  // arrow. Once set, the flag keeps repeated UpdateView calls from starting a second routine.
  if (isShowingPlayBtnTutArrow || !playButton->IsActiveInTree()) return;
  isShowingPlayBtnTutArrow = true;
  StartRoutine(ShowPlayButtonArrow());
}

Routine<> DecorSceneController::ShowPlayButtonArrow() {
  co_await While([] { return Dialogues().IsShowing(); });
  co_await While([] { return Windows().CurrentActiveWindow() != nullptr; });
  co_await Until([this] { return HasCompleteCheckPopup(); });
  playButtonTutorialArrow->SetActive(true);
  // The sway is measured from where the arrow stands in the scene: from x = 100 it goes to 60.
  const float place = playButtonTutorialArrow->Rect()->anchoredPosition.x;
  TweenAnchoredX(playButtonTutorialArrow, place - 40, 0.5f).Loop(true);
}
