/*
 * Chooses the picture behind a level each time the object is enabled: the last captured one if
 * there is one, otherwise the garden for the player's current level.
 */
#include "shell/LevelBackdrop.h"

#include "engine/Classes.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/Sprite.h"
#include "foundation/SaveManager.h"
#include "services/Screenshot.h"
#include "shell/Core.h"

template struct Registered<LevelBackdrop>;

static const Sprite* Garden() {
  constexpr int levelsInEach = 50, gardens = 10;
  // Levels 0 to 49 give garden 1, level 50 gives 2, 499 gives 10, and 500 begins again with 1. The
  // first garden's sprite has no number in its name.
  const int number = SaveManager::publicData().currentLevelPlayed / levelsInEach % gardens + 1;
  return Sprite::Find(number == 1 ? "Match3BG" : "Match3BG_" + std::to_string(number));
}

void LevelBackdrop::OnEnable() {
  const Core* core = Core::Instance();
  const Sprite* photo = core && core->screenshot ? core->screenshot->GetLastCaptureTexture() : nullptr;
  object->Get<Image>()->sprite = photo ? photo : Garden();
  // Only a photo is fitted to the screen; a garden keeps the size from the template.
  if (photo) object->Rect()->SetSize(Screen::Size());
}
