/*
 * Turns a picture a little each frame while isLoading is set, and finds that picture itself if
 * none was given.
 */
#include "shell/widgets/LoadingSpinnerController.h"

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"

template struct Registered<LoadingSpinnerController>;

void LoadingSpinnerController::Describe(Fields& f) {
  f("imgSpinner", imgSpinner)("spinnerSpeed", spinnerSpeed)("isLoading", isLoading);
}

void LoadingSpinnerController::OnCreate() {
  if (imgSpinner) return;
  const SceneObject* child = object->Find("img_spinner");
  imgSpinner = (child ? child : object)->Get<Image>();
}

void LoadingSpinnerController::OnFrame() {
  if (!isLoading) return;
  SceneObject& spinner = *imgSpinner->object;
  // The step depends on the time the frame took, so the speed is the same at any frame rate: 180
  // degrees a second make 3.6 in a frame of 0.02 seconds.
  spinner.SetLocalRotation(spinner.LocalRotation() - spinnerSpeed * Clock::RealFrameTime());
}

void LoadingSpinnerController::SetSpinnerColor(Color color) { imgSpinner->color = color; }
