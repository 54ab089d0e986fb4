#include "shell/windows/WChangeName.h"

#include <algorithm>
#include <utility>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Font.h"
#include "engine/RichText.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Constants.h"
#include "shell/Onboarding.h"
#include "shell/title/TitleSceneController.h"
#include "shell/windows/WindowController.h"

template struct Registered<WChangeName>;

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

// Others have to see something of it, in every place: tags alone, and letters that no font here has, leave nothing.
bool IsVisible(std::string_view name) {
  const Font* font = Font::Find(Text().font);
  return std::ranges::any_of(RichText::Parse(name, false), [font](const RichText::Character& one) {
    return !one.sprite && (!font || font->Of(one.code)) && !Font::IsEmpty(one.code);
  });
}

}  // namespace

void WChangeName::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("message", message)("nameInput", nameInput);
}

void WChangeName::InitWithData(const std::any& given) { data = std::any_cast<const WChangeNameData&>(given); }

void WChangeName::OnFirstFrame() {
  nameInput->SetValue(SaveManager::publicData().playerName);
  nameInput->confirmed.Add(this, [this] { OnButtonClick("ok"); });
  nameInput->Focus();
}

void WChangeName::OnButtonClick(std::string_view button) {
  if (button != "ok") return;
  nameInput->Unfocus();
  const std::string name = Trim(nameInput->Value());
  IsVisible(name) ? TakeName(name) : Refuse();
}

void WChangeName::Refuse() {
  SetText(*message, outside->translate("name_needed", "Please type a name that others can read."));
  PunchRotation(message->object, 2, 0.4f, 4).RealTime();
  nameInput->Focus();
}

void WChangeName::TakeName(const std::string& name) {
  std::string& playerName = SaveManager::publicData().playerName;
  playerName = name;
  SaveManager::SaveGame();
  if (Onboarding::Pass(Constants::FIRST_INPUT_NAME)) WrapperClass::LogEvent("First Input Name");
  Controller()->CloseWindow(true, true, {this, &WChangeName::GoOn});
}

void WChangeName::GoOn() {
  TitleSceneController* title = World::Find<TitleSceneController>();
  if (title) title->UpdateText();
  if (title && data.startOnClose) title->OnButtonClicked("play");
  data.completeAction();
}
