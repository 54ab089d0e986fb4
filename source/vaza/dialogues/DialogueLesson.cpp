#include "vaza/dialogues/DialogueLesson.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/Utilities.h"
#include "shell/language/RightToLeft.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueText.h"

static const Registered<DialogueLesson> registered;

void DialogueLesson::Describe(Fields& f) {
  f("person", person)("bubble", bubble)("nameLabel", nameLabel)("text", text);
}

void DialogueLesson::Show(const DialogueDataRow& line) {
  object->Rect()->anchoredPosition = Utilities::ToVector2(line.Position);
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

void DialogueLesson::Flip(bool isFlipped) {
  const Vector2 scale{isFlipped ? -1.f : 1.f, 1};
  object->SetLocalScale(scale);
  for (SceneObject* part : {text->object, nameLabel->GetBelow<Text>()->object}) part->SetLocalScale(scale);
}
