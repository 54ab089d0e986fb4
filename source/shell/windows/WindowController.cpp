#include "shell/windows/WindowController.h"

#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WindowController>;

void WindowController::Describe(Fields& f) {
  f("closableByPressingBack", closableByPressingBack)("clearsHome", clearsHome)("darkens", darkens)("sound", sound);
  f("delay", delay)("isSingle", isSingle);
  f.Operation<&WindowController::Close>("close", this);
}

void WindowController::ShowWindow(Vector2 position, bool useAnim, Callback<> activatedAction) {
  Windows().ShowWindow(this, position, useAnim, std::move(activatedAction));
}

void WindowController::CloseWindow(bool useAnim, bool destroyOnClose, Callback<> closedAction) {
  Windows().CloseWindow(this, useAnim, destroyOnClose, std::move(closedAction));
}

// Both animations outlive a change of scene: a window that closes while one begins must still end.
void WindowController::AnimateShowWindow(Vector2 position, std::function<void()> onComplete) {
  if (position != Vector2()) object->SetPosition(position);
  object->SetLocalScale(0.001f);
  object->SetActive(true);
  isTweening = true;
  TweenScale(object, 1, 0.2f)
      .Delay(delay)
      .Ease(Ease::InOutQuad)
      .RealTime()
      .Id("global")
      .OnDone(this, [this, onComplete] {
        isTweening = false;
        onComplete();
      });
}

// From the first moment on it takes no touches: a second tap must not pay or grant again.
void WindowController::AnimateCloseWindow(std::function<void()> onComplete, std::function<void()> onDeactivate) {
  auto* touches = object->GetOrAdd<CanvasGroup>();
  touches->interactable = false;
  isTweening = true;
  TweenScale(object, 0, 0.15f).Ease(Ease::InQuad).RealTime().Id("global").OnDone(this, [=, this] {
    isTweening = false;
    onComplete();
    object->SetActive(false);
    // A window that is kept can be shown again.
    object->SetLocalScale(1);
    touches->interactable = true;
    onDeactivate();
  });
}
