/*
 * Chooses the language of the board's phrases at the start and loads them. OnCreate settles on a
 * name, and LearnLanguage stores it and replaces the phrases with what Load has read. Item then
 * looks up in that map, so a missing file makes each key show as its own text.
 */
#include "shell/language/LocalizationAssistant.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Resources.h"
#include "engine/Xml.h"
#include "shell/Constants.h"
#include "shell/language/Language.h"
#include "shell/language/RightToLeft.h"

template struct Registered<LocalizationAssistant>;

void LocalizationAssistant::Describe(Fields& f) {
  f("languages", languages)("default_language", default_language);
  f("use_system_language_by_default", use_system_language_by_default);
}

// The language chosen before, else the device's; English where that one is not offered.
void LocalizationAssistant::OnCreate() {
  const auto isOffered = [this](const std::string& language) {
    return std::find(languages.begin(), languages.end(), language) != languages.end();
  };
  std::string language = Preferences::GetText(Constants::PP_BOARD_LANGUAGE);
  // NameOf turns the device's code into an English name, as `languages` holds them. For a code it
  // doesn't know it gives an empty text, which falls through to English below.
  if (language.empty())
    language = use_system_language_by_default ? Language::NameOf(Device::Language()) : default_language;
  if (!isOffered(language)) language = "English";
  // Where even English isn't offered, the first of the list is taken. With an empty list it stays
  // English.
  if (!isOffered(language) && !languages.empty()) language = languages.front();
  // This also stores the choice, even one that was only fallen back on. From the next start on,
  // the device's language is no longer asked.
  LearnLanguage(language);
}

void LocalizationAssistant::LearnLanguage(const std::string& language) {
  current_language = language;
  Preferences::SetText(Constants::PP_BOARD_LANGUAGE, language);
  // The whole map is replaced: changes made through Item are lost, and references it gave out must
  // not be used any more.
  phrases = Load(language);
}

LocalizationAssistant::Phrases LocalizationAssistant::Load(const std::string& language) {
  Phrases phrases;
  const auto text = Resources::Text("Languages/" + language);
  if (!text || text->empty()) return phrases;
  try {
    const XmlDocument document = XmlDocument::Parse(*text);
    // Attributes count by their place, not their name: the first is the key, the second the
    // phrase. An element with fewer than two is passed over, and a key that comes twice keeps the
    // later phrase.
    for (const XmlElement phrase : document.Root().Children("phrase"))
      if (const auto attributes = phrase.Attributes(); attributes.size() > 1)
        phrases[std::string(attributes[0].second)] =
            Utilities::GetTranslationTextAfterArabicCheck(attributes[1].second);
  } catch (const std::invalid_argument& error) {
    Log::Error("[LocalizationAssistant] The phrases of " + language + " can't be read: " + error.what());
  }
  return phrases;
}
