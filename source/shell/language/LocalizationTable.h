#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"

// All texts of the game by key, in each language. They come from assets/Texts, a file for each code:
//   ok = OK
//   wait = Please wait.\nIt takes a moment. // a remark for translators
class LocalizationTable final : public Component {
 public:
  // None before the core has started, and while the game quits.
  static LocalizationTable* Instance();
  void OnCreate() override;

  const std::vector<std::string>& Languages() const { return languages; }
  bool Has(std::string_view code) const;
  const std::string& CurrentLanguage() const { return current; }
  // All texts on the screen follow at once.
  void SetCurrentLanguage(std::string_view code);
  Event<> changed;

  // Ready to be drawn; none when the language has no text of that key.
  const std::string* Find(std::string_view key) const;
  // A text that was found, for other programs: they join Arabic and turn it around themselves.
  static std::string Written(const std::string& shown);
  // What the player's language calls another one, by its code.
  static std::string NameOf(std::string_view code);
  // Adds the lines of a text to a language. Lines without " = " are remarks.
  void Load(const std::string& code, std::string_view lines);

 private:
  void Read(std::string_view lines);

  using Texts = std::map<std::string, std::string, std::less<>>;
  std::map<std::string, Texts, std::less<>> texts;  // of the languages that were spoken in this run
  std::map<std::string, std::string> unread;        // the lines of the others
  Texts written;                                    // by how they are shown, if that differs
  std::vector<std::string> languages;
  std::string current = "EN";
};

namespace Utilities {
// The text of a key in the player's language, or the fallback, ready to be drawn.
std::string GetTranslationText(std::string_view key, std::string_view fallbackText);
}  // namespace Utilities
