/*
 * Keeps the game's texts by language and reads each language only when it is needed. OnCreate
 * hands every file to Load, which reads the lines of the current language at once and puts the
 * others aside. SetCurrentLanguage reads those and then raises `changed`, on which whoever shows a
 * text asks again. Find looks only in the current language, and GetTranslationText adds the
 * fallback.
 */
#include "shell/language/LocalizationTable.h"

#include <algorithm>
#include <utility>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Resources.h"
#include "engine/SceneObject.h"
#include "foundation/DataTexts.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"

template struct Registered<LocalizationTable>;

void LocalizationTable::OnCreate() {
  for (const std::string& path : Resources::List("Texts")) {
    // "Texts/EN" gives "EN". Without a slash, npos + 1 is 0, and the whole path is the code.
    const std::string code = path.substr(path.rfind('/') + 1);
    languages.push_back(code);
    Load(code, *Resources::Text(path));
  }
}

bool LocalizationTable::Has(std::string_view code) const {
  return std::ranges::find(languages, code) != languages.end();
}

// To read a language takes its time, Arabic most of all: that waits until somebody speaks it.
void LocalizationTable::Load(const std::string& code, std::string_view lines) {
  if (code == current)
    Read(lines);
  else
    unread[code].append(lines).append("\n");
}

void LocalizationTable::Read(std::string_view lines) {
  constexpr std::string_view separator = " = ", remark = " // ";
  // The lines go to `current`, so that has to be set before. A "\r\n" yields an empty line in
  // between, which is passed over for want of a separator.
  while (!lines.empty()) {
    const std::size_t end = lines.find_first_of("\r\n");
    const std::string_view line = lines.substr(0, end);
    lines.remove_prefix(end == std::string_view::npos ? lines.size() : end + 1);
    const std::size_t place = line.find(separator);
    if (place == std::string_view::npos) continue;
    std::string_view value = line.substr(place + separator.size());
    // Only the last remark is cut off: "a // b // c" keeps "a // b". As the line was split at the
    // first " = ", a value may contain that as well.
    value = types::Trim(value.substr(0, value.rfind(remark)));
    const std::string text = Utilities::Replace(std::string(value), "\\n", "\n");
    const std::string shown = Utilities::GetTranslationTextAfterArabicCheck(text);
    // Kept only where the form to be drawn differs, so that Written can find the way back.
    if (shown != text) written[shown] = text;
    // A later line replaces an earlier one with the same key, so a text loaded afterwards can
    // override single keys.
    texts[current][std::string(types::Trim(line.substr(0, place)))] = shown;
  }
}

void LocalizationTable::SetCurrentLanguage(std::string_view code) {
  current = code;
  // Taking the lines out means that a language is read once, and going back to it finds its texts
  // ready. `changed` comes last, since its listeners look the new texts up.
  Read(std::exchange(unread[current], {}));
  changed();
}

const std::string* LocalizationTable::Find(std::string_view key) const {
  const auto language = texts.find(current);
  if (language == texts.end()) return nullptr;
  const auto text = language->second.find(key);
  // An empty text counts as none, so that the fallback is shown instead of a blank.
  return text == language->second.end() || text->second.empty() ? nullptr : &text->second;
}

std::string LocalizationTable::Written(const std::string& shown) {
  const LocalizationTable* table = Instance();
  const auto text = table ? table->written.find(shown) : Texts::const_iterator();
  // Without a table, or for a text that wasn't altered for drawing, `shown` comes back as it is.
  return table && text != table->written.end() ? text->second : shown;
}

std::string LocalizationTable::NameOf(std::string_view code) {
  // For "DE" the key is "language_de"; if that has no text, the code itself is what gets
  // formatted.
  return Utilities::ToTitleCaseWithSpaces(Utilities::GetTranslationText("language_" + Utilities::ToLower(code), code));
}

LocalizationTable* LocalizationTable::Instance() {
  // Quitting is checked first, so that Core::Instance() isn't called any more by then.
  const Core* core = *Core::isQuitting ? nullptr : Core::Instance();
  return core && core->localizationTable ? core->localizationTable->Get<LocalizationTable>() : nullptr;
}

std::string Utilities::GetTranslationText(std::string_view key, std::string_view fallbackText) {
  const LocalizationTable* table = LocalizationTable::Instance();
  const std::string* text = table ? table->Find(key) : nullptr;
  // A text that was found was prepared by Read already; only the fallback still needs it.
  return text ? *text : TryFixArabicText(fallbackText);
}
