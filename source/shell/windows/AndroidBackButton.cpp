/*
 * Turns the escape key into a click on the object's own button.
 */
#include "shell/windows/AndroidBackButton.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"

template struct Registered<AndroidBackButton>;

void AndroidBackButton::OnFrame() {
  // The block is checked first, so a blocked button doesn't claim the key and use it up.
  if (!Input::IsBlocked(*object) && Input::ClaimEscape()) object->Get<Button>()->Click();
}
