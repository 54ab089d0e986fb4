#include "shell/windows/WChangeName.h"

#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "engine/World.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Constants.h"
#include "shell/Onboarding.h"
#include "shell/language/RightToLeft.h"
#include "shell/title/TitleSceneController.h"
#include "shell/windows/WindowController.h"

static const Registered<WChangeName> registered;

namespace {

// Without blanks around it, of any alphabet.
std::string Trim(std::string_view name) {
  constexpr std::string_view blanks[] = {" ", "\t", "\u00A0", "\u3000"};
  for (std::size_t length = 0; length != name.size();) {
    length = name.size();
    for (const std::string_view blank : blanks) {
      if (name.starts_with(blank)) name.remove_prefix(blank.size());
      if (name.ends_with(blank)) name.remove_suffix(blank.size());
    }
  }
  return std::string(name);
}

}  // namespace

void WChangeName::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("displayText", displayText)("nameInput", nameInput);
}

void WChangeName::InitWithData(const std::any& given) { data = std::any_cast<const WChangeNameData&>(given); }

void WChangeName::OnFirstFrame() {
  tempName = SaveManager::playerData().publicData.playerName;
  nameInput->changed.Add(this, &WChangeName::CheckRTL);
  nameInput->ended.Add(this, &WChangeName::OnEndEdit);
  nameInput->focusTaken.Add(this, &WChangeName::OnSelect);
  nameInput->Focus();
}

void WChangeName::CheckRTL(std::string typed) { displayText->rightToLeft = Utilities::IsArabicString(typed); }

void WChangeName::OnEndEdit(std::string typed) {
  tempName = std::move(typed);
  nameInput->SetValue(Utilities::TryFixArabicText(tempName));
  displayText->rightToLeft = false;
}

void WChangeName::OnSelect() { nameInput->SetValue(tempName); }

void WChangeName::OnButtonClick(std::string_view button) {
  if (button != "ok") return;
  nameInput->Unfocus();
  const std::string name = Trim(tempName);
  name.empty() ? nameInput->Focus() : TakeName(name);
}

void WChangeName::TakeName(const std::string& name) {
  std::string& playerName = SaveManager::playerData().publicData.playerName;
  playerName = name;
  SaveManager::SaveGame();
  BackendManager::UpdatePlayerData({&playerName}, {}, false, false);
  if (Onboarding::Pass(Constants::FIRST_INPUT_NAME)) WrapperClass::LogEvent("First Input Name");
  Controller()->CloseWindow(true, true, {this, &WChangeName::GoOn});
}

void WChangeName::GoOn() {
  TitleSceneController* title = World::Find<TitleSceneController>();
  if (title) title->UpdateText();
  if (title && data.startOnClose) title->OnButtonClicked("play");
  data.completeAction();
}
