/*
 * Reads the texts of all languages into one table when it is created and looks them up by key in
 * the current language. Changing the language only swaps the code and tells the listeners. The
 * rest of the game asks through Utilities::GetTranslationText, which falls back to the caller's
 * text when the table has none.
 */
#include "shell/LocalizationTable.h"

#include "engine/Classes.h"
#include "engine/Resources.h"
#include "engine/SceneObject.h"
#include "foundation/DataTexts.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/RightToLeft.h"

static const Registered<LocalizationTable> registered;

namespace {

std::string_view Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r";
  const std::size_t begin = text.find_first_not_of(blanks);
  return begin == std::string_view::npos ? "" : text.substr(begin, text.find_last_not_of(blanks) - begin + 1);
}

}  // namespace

void LocalizationTable::OnCreate() {
  for (const std::string& path : Resources::List("Texts")) {
    // The part after the last slash is the language's code: "Texts/de" gives "de". A path without
    // a slash is taken whole.
    const std::string code = path.substr(path.rfind('/') + 1);
    languages.push_back(code);
    Load(code, *Resources::Text(path));
  }
}

void LocalizationTable::Load(const std::string& code, std::string_view lines) {
  constexpr std::string_view separator = " = ", newLine = "\\n", remark = " // ";
  while (!lines.empty()) {
    // With "\r\n" the second character leaves an empty line, which is skipped below for want of a
    // separator.
    const std::size_t end = lines.find_first_of("\r\n");
    const std::string_view line = lines.substr(0, end);
    lines.remove_prefix(end == std::string_view::npos ? lines.size() : end + 1);
    const std::size_t place = line.find(separator);
    if (place == std::string_view::npos) continue;
    std::string_view value = line.substr(place + separator.size());
    // Cuts at the last remark sign, or nowhere if there is none. The line "go = Play\nnow //
    // button" thus gives the key "go" and a text of two lines, "Play" and "now".
    value = Trim(value.substr(0, value.rfind(remark)));
    std::string text(value);
    for (std::size_t at = text.find(newLine); at != std::string::npos; at = text.find(newLine, at + 1))
      text.replace(at, newLine.size(), "\n");
    // A key that comes twice in a language keeps its last text.
    texts[code][std::string(Trim(line.substr(0, place)))] = Utilities::GetTranslationTextAfterArabicCheck(text);
  }
}

void LocalizationTable::SetCurrentLanguage(std::string_view code) {
  // Set before the listeners are told, so that they already find the new texts.
  current = code;
  changed();
}

const std::string* LocalizationTable::Find(std::string_view key) const {
  const auto language = texts.find(current);
  if (language == texts.end()) return nullptr;
  const auto text = language->second.find(key);
  // An empty text counts as missing, so that the fallback is shown instead. The pointer leads into
  // the table itself.
  return text == language->second.end() || text->second.empty() ? nullptr : &text->second;
}

std::string LocalizationTable::NameOf(std::string_view code) {
  return Utilities::ToTitleCaseWithSpaces(Utilities::GetTranslationText("language_" + Utilities::ToLower(code), code));
}

std::string Utilities::GetTranslationText(std::string_view key, std::string_view fallbackText) {
  // Quitting is asked first, so that the core isn't fetched any more while the game shuts down.
  const Core* core = *Core::isQuitting ? nullptr : Core::Instance();
  const std::string* text =
      core && core->localizationTable ? core->localizationTable->Get<LocalizationTable>()->Find(key) : nullptr;
  // Texts of the table had their Arabic check in Load; the fallback gets its own here.
  return text ? *text : TryFixArabicText(fallbackText);
}
