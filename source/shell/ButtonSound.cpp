/*
 * Ties a button's clicked and refused signals to effects, and uses isDown to tell a finger sliding
 * off from one merely passing over.
 */
#include "shell/ButtonSound.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/SceneObject.h"
#include "shell/AudioManager.h"

template struct Registered<ButtonSound>;

void ButtonSound::OnFirstFrame() {
  auto* button = object->Get<Button>();
  button->clicked.Add(this, [] { AudioManager::PlayEffect("button_click"); });
  button->refused.Add(this, [] { AudioManager::PlayEffect("wrong"); });
}

void ButtonSound::OnPointerDown(const PointerEvent&) {
  isDown = true;
  AudioManager::PlayEffect("button_down");
}

void ButtonSound::OnPointerExit(const PointerEvent&) {
  // Clears the mark while reading it, so one press gives at most one such sound.
  if (std::exchange(isDown, false)) AudioManager::PlayEffect("button_up");
}
