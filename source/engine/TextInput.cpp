#include "engine/TextInput.h"

#include <algorithm>
#include <cmath>

#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"

template struct Registered<TextInput>;

namespace {

bool StartsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

std::size_t CountCharacters(const std::string& text) {
  return static_cast<std::size_t>(std::count_if(text.begin(), text.end(), StartsCharacter));
}

void RemoveLastCharacter(std::string& text) {
  while (!text.empty() && !StartsCharacter(text.back())) text.pop_back();
  if (!text.empty()) text.pop_back();
}

}  // namespace

void TextInput::Describe(Fields& f) {
  f("value", value)("text", text)("placeholder", placeholder)("limit", limit)("interactable", interactable)("isSecret",
                                                                                                            isSecret);
}

void TextInput::OnEnable() { Show(); }
void TextInput::OnDisable() { Unfocus(); }

void TextInput::OnClick(const PointerEvent&) {
  if (interactable && CanvasGroup::LetsInteract(*object)) Focus();
}

void TextInput::SetValue(std::string newValue) {
  while (limit > 0 && CountCharacters(newValue) > static_cast<std::size_t>(limit)) RemoveLastCharacter(newValue);
  if (newValue == value) return;
  value = std::move(newValue);
  Show();
  changed(value);
}

void TextInput::Focus() {
  if (focused) return;
  focused = true;
  Show();
}

void TextInput::Unfocus() {
  if (!focused) return;
  focused = false;
  Show();
  ended(value);
}

void TextInput::OnFrame() {
  if (!focused) return;
  std::string typed = value + Input::Typed();
  if (Input::WentDown(Input::Key::Backspace)) RemoveLastCharacter(typed);
  SetValue(std::move(typed));
  const bool isConfirmed = Input::WentDown(Input::Key::Return);
  const bool tappedElsewhere = Input::WentDown() && !Input::IsOver(*object);
  if (!isConfirmed && !tappedElsewhere) return Show();
  Unfocus();
  if (isConfirmed) confirmed();
}

void TextInput::Show() {
  const bool caret = focused && std::fmod(Clock::RealTime(), 1) < 0.5;
  std::string shown = value;
  if (isSecret) {
    shown.clear();
    for (std::size_t i = 0; i < CountCharacters(value); ++i) shown += "•";
  }
  if (caret) shown += "|";
  if (text) text->SetText(shape ? shape(shown) : shown);
  if (placeholder) placeholder->object->SetActive(value.empty() && !focused);
}
