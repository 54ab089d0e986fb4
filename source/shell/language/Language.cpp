/*
 * Reads the list of languages once and answers questions about it by code. NameOf and FontsOf both
 * go through Find, which searches what All() has loaded. An unknown code gives an empty result and
 * no error.
 */
#include "shell/language/Language.h"

#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Resources.h"
#include "foundation/DataTexts.h"

void Language::Describe(Fields& f) { f("code", code)("name", name)("fonts", fonts); }
void LanguageJSON::Describe(Fields& f) { f("languages", languages); }

const std::vector<Language>& Language::All() {
  // Built at the first call and kept for the whole run, so the pointers that Find returns stay
  // valid. Without the text, "{}" stands in for it and the list is empty.
  static const std::vector<Language> all = [] {
    LanguageJSON list;
    const std::string error = Json::Read(Resources::Text("Languages").value_or("{}"), list);
    if (!error.empty()) Log::Error("[Language] The list of languages can't be read: " + error);
    return list.languages;
  }();
  return all;
}

const Language* Language::Find(std::string_view code) {
  // Case doesn't matter: "de" finds "DE". Of two entries with the same code the first counts.
  for (const Language& language : All())
    if (Utilities::ToLower(language.code) == Utilities::ToLower(code)) return &language;
  return nullptr;
}

std::string Language::NameOf(std::string_view code) {
  const Language* language = Find(code);
  return language ? language->name : std::string();
}

std::vector<std::string> Language::FontsOf(std::string_view code) {
  // The result is empty, too, for a known language that lists no fonts.
  const Language* language = Find(code);
  return language ? language->fonts : std::vector<std::string>();
}
