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

// Others have to see something of it, in every place: blanks, signs that only steer or join other letters, tags alone
// and letters that no font here has leave nothing.
bool IsVisible(std::string_view name) {
  constexpr std::pair<char32_t, char32_t> empty[] = {
      {0, ' '},         {0x7F, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},
      {0x115F, 0x1160}, {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F},
      {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
      {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}, {0xE0000, 0xE0FFF}};
  const Font* font = Font::Find(Text().font);
  return std::ranges::any_of(RichText::Parse(name, false), [&](const RichText::Character& one) {
    return !one.sprite && (!font || font->Find(one.code)) && std::ranges::none_of(empty, [&](const auto& range) {
      return one.code >= range.first && one.code <= range.second;
    });
  });
}

}  // namespace

void WChangeName::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("message", message)("nameInput", nameInput);
}

void WChangeName::InitWithData(const std::any& given) { data = std::any_cast<const WChangeNameData&>(given); }

void WChangeName::OnFirstFrame() {
  nameInput->SetValue(SaveManager::playerData().publicData.playerName);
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
  std::string& playerName = SaveManager::playerData().publicData.playerName;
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
