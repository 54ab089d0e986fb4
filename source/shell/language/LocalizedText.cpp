/*
 * Keeps a Text in the scene in the player's language. OnCreate notes what the scene holds and
 * subscribes to the table; each change of language then runs Refresh, which looks the key up anew.
 */
#include "shell/language/LocalizedText.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "shell/language/LocalizationTable.h"
#include "shell/language/RightToLeft.h"

template struct Registered<LocalizedText>;

void LocalizedText::Describe(Fields& f) { f("key", key); }

void LocalizedText::OnCreate() {
  const auto* text = object->Get<Text>();
  // Noted before Refresh overwrites the text: it is the fallback for languages that lack the key.
  fallback = text->text;
  using enum Text::Align;
  wasRight = text->align == Right || text->align == TopRight || text->align == BottomRight;
  if (auto* table = LocalizationTable::Instance()) table->changed.Add(this, &LocalizedText::Refresh);
}

void LocalizedText::Refresh() {
  // Without a key the text stays as the scene has it.
  if (key.empty()) return;
  auto* text = object->Get<Text>();
  text->SetText(Utilities::GetTranslationText(key, fallback));
  // After SetText, as it works on the new text; it gets the alignment noted at the start, not the
  // present one.
  Utilities::CheckArabicMultiline(text, wasRight);
}
