#include "shell/windows/SystemDialog.h"

#include "engine/Classes.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "shell/Core.h"

template struct Registered<SystemDialog>;

SceneObject* SystemDialog::Open(std::string_view templatePath) {
  const Core* core = Core::Instance();
  return core && core->topLayerCanvasGO ? Templates::Make(templatePath, core->topLayerCanvasGO) : nullptr;
}

void SystemDialog::OnCreate() {
  wasInputBlocked = Core::Instance()->BlockInput();
  Core::Instance()->SetBlockInput(true);
}

void SystemDialog::OnFrame() {
  if (Input::ClaimEscape()) back();
}

void SystemDialog::OnDestroy() {
  if (!*Core::isQuitting) Core::Instance()->SetBlockInput(wasInputBlocked);
}
