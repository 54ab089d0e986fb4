#pragma once

#include <map>
#include <string>
#include <vector>

#include "foundation/kit/ComponentAssistant.h"

// The board's own phrases, such as those of its boosters. They lie in assets/Languages, a file for each
// language, and languages go by their English names.
class LocalizationAssistant final : public ComponentAssistant<LocalizationAssistant> {
 public:
  using Phrases = std::map<std::string, std::string>;

  void Describe(Fields& f) override;
  void OnCreate() override;

  // The phrase of a key, to read or to change. An unknown key is its own phrase.
  std::string& Item(const std::string& key) { return phrases.try_emplace(key, key).first->second; }
  void LearnLanguage(const std::string& language);
  // Ready to be drawn; empty when the language has no file.
  static Phrases Load(const std::string& language);

  std::vector<std::string> languages;  // that players can choose
  std::string current_language;
  std::string default_language = "English";
  bool use_system_language_by_default = true;
  Phrases phrases;
};
