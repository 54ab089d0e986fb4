#include "shell/windows/AndroidBackButton.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"

static const Registered<AndroidBackButton> registered;

void AndroidBackButton::OnFrame() {
  if (Input::ClaimEscape()) object->Get<Button>()->Click();
}
