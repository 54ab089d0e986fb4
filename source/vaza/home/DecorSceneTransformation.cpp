// What the home shows when a room is finished.

#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Reply.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Tween.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/RoomTransformation.h"

Routine<> DecorSceneController::ShowTransformation() {
  // A call during a running show returns at once. Whoever awaits that second call isn't held until
  // the first has finished.
  if (transformInProgress) co_return;
  transformInProgress = true;
  co_await transformationPanel->Get<RoomTransformation>()->Play();
  transformInProgress = false;
}

Routine<> DecorSceneController::RollSketch() {
  // The sketch has a flag of its own, so it isn't held back by transformInProgress.
  if (isAnimatingSketch) co_return;
  isAnimatingSketch = true;
  co_await transformationPanel->Get<RoomTransformation>()->RollSketch();
  isAnimatingSketch = false;
}

// A picture in place of the room, until it is tapped.
Routine<> DecorSceneController::ShowSpecialEnding(const Sprite* sprite) {
  // The waits come in this order so that the ending doesn't cover the arriving panels, the check
  // for pop-ups or an open window.
  co_await Seconds(1);
  co_await While([this] { return isUIAnimatingIn; });
  co_await Until([this] { return alreadyCheckForPopUp; });
  co_await While([] { return Windows().CurrentActiveWindow() != nullptr; });
  constexpr float fade = 2.5f;
  const Ref<SceneObject> ending = Templates::Make("Decor/SpecialEnding", object);
  SceneObject* picture = ending->Find("Picture");
  SceneObject* curtain = ending->Find("Curtain");
  picture->SetActive(false);
  TweenOutAllUI();
  co_await TweenAlpha(curtain, 1, fade);
  // The picture is switched on behind the closed curtain, so the change from the room isn't seen.
  picture->SetActive(true);
  picture->Find("Image")->Get<Image>()->sprite = sprite;
  co_await TweenAlpha(curtain, 0, fade);
  const Reply<> tap;
  // The listener is added after the curtain has lifted, so taps during the fades before it don't
  // count.
  curtain->Get<Button>()->clicked.Add(this, tap.To(this));
  co_await Until(tap);
  // Further taps while the curtain closes again have nothing left to call.
  curtain->Get<Button>()->clicked.Clear();
  co_await TweenAlpha(curtain, 1, fade);
  // The way back is hidden in the same manner: the picture goes under the full curtain, and the
  // panels return as it lifts.
  picture->SetActive(false);
  TweenInAllUI();
  co_await TweenAlpha(curtain, 0, fade);
  ending->Destroy();
}
