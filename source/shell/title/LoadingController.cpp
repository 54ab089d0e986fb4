/*
 * Plays a clip and fades a text along with it as scenes change; IsAnimating follows the clip
 * alone, not the text.
 */
#include "shell/title/LoadingController.h"

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"

template struct Registered<LoadingController>;

void LoadingController::Describe(Fields& f) {
  f("animationController", animationController)("loadingText", loadingText);
}

void LoadingController::playAnimIn() {
  loadingText->color = {1, 1, 1, 0};
  TweenAlpha(loadingText->object, 1, 1).Delay(0.3f).RealTime();
  animationController->Play("Fade In Animation");
}

void LoadingController::playAnimOut() {
  // Ends a fade-in that may still be in its 0.3 s delay and would otherwise bring the text back.
  Tweens::Kill(loadingText->object);
  TweenAlpha(loadingText->object, 0, 1).RealTime();
  animationController->Play("Fade Out Animation");
}

bool LoadingController::IsAnimating() const { return animationController->IsPlaying(); }
