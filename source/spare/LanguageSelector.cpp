/*
 * Steps through the list of languages when a button is clicked. Both buttons lead to Select, which
 * finds the current language, moves one place and has the new one learned.
 */
#include "spare/LanguageSelector.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "shell/language/LocalizationAssistant.h"

template struct Registered<LanguageSelector>;

void LanguageSelector::Describe(Fields& f) { f("next", next)("previous", previous); }

void LanguageSelector::OnCreate() {
  next->clicked.Add(this, [this] { Select(1); });
  previous->clicked.Add(this, [this] { Select(-1); });
}

void LanguageSelector::Select(int direction) {
  LocalizationAssistant* texts = LocalizationAssistant::main;
  const auto count = static_cast<int>(texts->languages.size());
  // The remainder below can't be taken with a count of zero.
  if (count == 0) return;
  const auto current = std::find(texts->languages.begin(), texts->languages.end(), texts->current_language);
  const auto place = static_cast<int>(current - texts->languages.begin()) + (direction > 0 ? 1 : -1);
  // Adding count keeps the number from going negative: of 3 languages, one step back from 0 gives
  // (-1 + 3) % 3 = 2. A current language that isn't in the list counts as place 3, so forward
  // leads to 1 and back to 2.
  texts->LearnLanguage(texts->languages[static_cast<std::size_t>((place + count) % count)]);
}
