/*
 * Keeps one chosen index out of a list of options and shows its text. A tap opens the list, whose
 * rows are built afresh from the pattern. Each row's button carries a call of Choose with its
 * index, which sets the value and closes the list again.
 */
#include "engine/Dropdown.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"

template struct Registered<Dropdown>;

void Dropdown::Describe(Fields& f) {
  f("options", options)("value", value)("text", text)("list", list);
  f.Operation<&Dropdown::Choose>("Choose", this);
}

void Dropdown::OnEnable() {
  Show();
  if (list) list->SetActive(false);
}

void Dropdown::SetValue(int newValue) {
  // The inner max keeps the upper bound from falling below 0 when there are no options. With three
  // options, 7 becomes 2.
  newValue = std::clamp(newValue, 0, std::max(0, static_cast<int>(options.size()) - 1));
  if (newValue == value) return;
  value = newValue;
  Show();
  changed(value);
}

void Dropdown::Show() {
  if (text && value >= 0 && value < static_cast<int>(options.size()))
    text->SetText(options[static_cast<std::size_t>(value)]);
}

void Dropdown::OnClick(const PointerEvent&) {
  if (list && list->IsActive())
    Close();
  else if (CanvasGroup::LetsInteract(*object))
    Open();
}

void Dropdown::Open() {
  SceneObject* pattern = list->Children().at(0);
  pattern->SetActive(false);
  for (std::size_t i = 1; i < list->Children().size(); ++i) list->Children()[i]->Destroy();
  for (std::size_t i = 0; i < options.size(); ++i) {
    SceneObject* row = pattern->Copy(list);
    row->name = options[i];
    row->GetBelow<Text>()->SetText(options[i]);
    // The name must match the operation that Describe registers.
    row->Get<Button>()->calls = "Choose(" + std::to_string(i) + ")";
    row->SetActive(true);
  }
  PutInFront();
  list->SetActive(true);
}

// The list lies over all else on its canvas.
void Dropdown::PutInFront() {
  const Canvas* outer = nullptr;
  // Climbs to the nearest canvas that overrides the sorting, else to the topmost one, as that
  // canvas decides the place in the draw order.
  for (const SceneObject* above = object; above && !(outer && outer->overrideSorting); above = above->Parent())
    if (const auto* canvas = above->Get<Canvas>()) outer = canvas;
  if (!outer) return;
  auto* canvas = list->GetOrAdd<Canvas>();
  canvas->overrideSorting = true;
  canvas->sortingLayer = outer->sortingLayer;
  canvas->sortingOrder = outer->sortingOrder + 1;
}

void Dropdown::Close() {
  if (list) list->SetActive(false);
}

void Dropdown::Choose(std::string_view option) {
  std::int64_t number = 0;
  // Text that is no number leaves the value alone; the list closes either way.
  if (types::ReadNumber(option, number)) SetValue(static_cast<int>(number));
  Close();
}

void Dropdown::OnFrame() {
  // A press on the dropdown itself is left to OnClick, which would otherwise find the list closed
  // and open it again.
  if (Input::WentDown() && !Input::IsOver(*object)) Close();
}
