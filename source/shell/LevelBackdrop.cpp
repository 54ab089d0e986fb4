#include "shell/LevelBackdrop.h"

#include "engine/Classes.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "services/Screenshot.h"
#include "shell/Core.h"

template struct Registered<LevelBackdrop>;

void LevelBackdrop::OnEnable() {
  const Core* core = Core::Instance();
  const Sprite* photo = core && core->screenshot ? core->screenshot->GetLastCaptureTexture() : nullptr;
  if (!photo) return;
  object->Get<Image>()->sprite = photo;
  object->Rect()->SetSize(Screen::Size());
}
