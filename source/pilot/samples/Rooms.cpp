// Windows of the furnished home.

#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Templates.h"
#include "foundation/SaveManager.h"
#include "pilot/Sample.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorEffectController.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/WScreenshotSaved.h"

// The picture is a sprite found by its name, so no photo has to be taken first.
static const Sample photo("photo", [] {
  Windows().ShowWindow("Decor/WScreenshotSaved", ScreenshotData{"room.jpg", Sprite::Find("client_bg_0"), {}});
});

// Works only at home, where Find returns a controller; the routine runs on that same controller.
static const Sample transformation("transformation", [] {
  DecorSceneController* home = DecorSceneController::Find();
  home->StartRoutine(home->ShowTransformation());
});

// The fire of a room that has its own place for it, as the story lights it.
static const Sample fire("fire", [] {
  // Builds effects for the room the player is in: in room 3 the light hangs below "decor_3", and
  // that below "Effects".
  const int room = CurrentRoom();
  SceneObject* effects = SceneObject::Make("Effects");
  SceneObject* place = SceneObject::Make("decor_" + std::to_string(room), effects);
  SceneObject* light = Templates::Make("DecorScene/FireplaceLight", place);
  // The light starts switched off and is handed to the controller before the event is sent, so
  // that the event finds it in place and still dark.
  light->SetActive(false);
  effects->Add<DecorEffectController>()->fireplaceLight = light;
  Dialogues().DialogueActionEvent("light_up_fireplace");
});
