#include "vaza/dialogues/DialogueLesson.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "foundation/Utilities.h"
#include "shell/language/RightToLeft.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueText.h"

template struct Registered<DialogueLesson>;

void DialogueLesson::Describe(Fields& f) {
  f("person", person)("bubble", bubble)("nameLabel", nameLabel)("text", text)("arrow", arrow);
}

void DialogueLesson::Show(const DialogueDataRow& line) {
  Place(Utilities::ToVector2(line.Position));
  person->object->SetActive(!line.Char_1.empty());
  nameLabel->SetActive(!line.Char_1.empty());
  if (!line.Char_1.empty()) {
    person->sprite = DialogueText::PictureOf(line);
    person->SetNativeSize();
    nameLabel->GetBelow<Text>()->SetText(DialogueText::NameOf(line));
  }
  text->SetText(DialogueText::Of(line));
  Utilities::CheckArabicMultiline(text);
  bubble->SetActive(!text->text.empty());
  Flip(line.FlipDisplay);
}

// Beside a board there is less room: the bubble grows upwards instead.
void DialogueLesson::Place(Vector2 place) {
  constexpr float widest = 980, narrow = 600, halfScreen = 1000, margin = 16;
  const float width = std::min(widest, 2 * (halfScreen - std::abs(place.x) - margin));
  const bool isNarrow = width < narrow;
  // On a high screen the boosters lie side by side below the board, and the bubble above them.
  constexpr float highScreen = 1300, aboveBoosters = 240;
  const bool isAboveBoosters = isNarrow && object->Parent()->Rect()->Size().y > highScreen;
  // On a long one they stand further out, and the bubble covers all of them or none.
  const float further = isNarrow ? std::max(0.f, Screen::SafeArea().max.x - halfScreen) : 0;
  object->Rect()->anchoredPosition =
      place + Vector2{std::copysign(further, place.x), isAboveBoosters ? aboveBoosters : 0};
  object->Rect()->SetSize({width, object->Rect()->Size().y});
  person->object->Rect()->anchoredPosition = isNarrow ? Vector2{-30, 315} : Vector2{60, 165};
  person->object->SetLocalScale(isNarrow ? Vector2{0.84f, 0.84f} : Vector2{1, 1});
  bubble->Rect()->SetSize({bubble->Rect()->Size().x, isNarrow ? 390.f : 240.f});
  text->fontSize = isNarrow ? 42 : 50;
  text->object->Rect()->sizeDelta = isNarrow ? Vector2{-56, -60} : Vector2{-100, -60};
}

// The text makes room for the arrow.
void DialogueLesson::SetGoesOn(bool on) {
  arrow->SetActive(on);
  text->object->Rect()->anchoredPosition.y = on ? 12.f : -6.f;
  text->object->Rect()->sizeDelta.y = on ? -72.f : -60.f;
}

void DialogueLesson::Flip(bool isFlipped) {
  const Vector2 scale{isFlipped ? -1.f : 1.f, 1};
  object->SetLocalScale(scale);
  for (SceneObject* part : {text->object, nameLabel->GetBelow<Text>()->object}) part->SetLocalScale(scale);
}
