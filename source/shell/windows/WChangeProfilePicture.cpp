#include "shell/windows/WChangeProfilePicture.h"

#include <string_view>
#include <vector>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WSettings.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<WChangeProfilePicture>;

namespace {

std::string& ChosenFace() { return SaveManager::publicData().profileFaceName; }
WSettings* OpenSettings() { return Windows().GetWindowController<WSettings>(); }

}  // namespace

void WChangeProfilePicture::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("faceButton", faceButton)("reason", reason);
}

void WChangeProfilePicture::InitWithData(const std::any& data) {
  const auto* text = std::any_cast<std::string>(&data);
  reason->object->SetActive(text);
  if (text) SetText(*reason, *text);
}

void WChangeProfilePicture::OnFirstFrame() {
  std::vector<const Sprite*> faces;
  for (const auto& [name, sprite] : Core::Instance()->windowAtlas)
    if (name.find("_face") != std::string::npos) faces.push_back(sprite);
  FillRows(*faceButton->object, faces, [this](SceneObject& row, const Sprite* face) {
    row.name = face->name;
    row.Get<Image>()->sprite = face;
    row.Get<Button>()->clicked.Add(this, [this, name = row.name] { Choose(name); });
  });
  Choose(ChosenFace());
}

void WChangeProfilePicture::Choose(const std::string& face) {
  currentSelectedProfileFaceName = face;
  for (const SceneObject* row : faceButton->object->Parent()->Children())
    row->Find("Mark")->SetActive(row->name == face);
}

void WChangeProfilePicture::OnButtonClick(std::string_view name) {
  if (name != "save") return;
  if (currentSelectedProfileFaceName != ChosenFace()) Save();
  CloseWindow();
}

// Others see it at once.
void WChangeProfilePicture::Save() {
  ChosenFace() = currentSelectedProfileFaceName;
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Change avatar");
}

// Who came from the settings learns the way: a few times, and once a visit.
void WChangeProfilePicture::OnWindowClosed() {
  constexpr int times = 5;
  static RunState<int> lastVisit(-1);
  const int visit = *DecorSceneController::decorSessionCount;
  WSettings* settings = OpenSettings();
  if (!settings || !DecorSceneController::Find() || visit == *lastVisit ||
      SaveManager::privateData().changeProfilePictureTooltipShowedCount >= times)
    return;
  *lastVisit = visit;
  settings->ShowChangeProfileTooltip();
}
