// Windows of the furnished home.

#include "engine/Sprite.h"
#include "pilot/Sample.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/WScreenshotSaved.h"

static const Sample photo("photo", [] {
  Core::Instance()->windowManager->ShowWindow("Decor/WScreenshotSaved",
                                              ScreenshotData{"room.jpg", Sprite::Find("client_bg_0"), {}});
});

static const Sample transformation("transformation", [] {
  DecorSceneController* home = DecorSceneController::Find();
  home->StartRoutine(home->ShowTransformation());
});
