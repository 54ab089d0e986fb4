#pragma once

#include <string>
#include <string_view>
#include <vector>

class Fields;

// A language that devices can have: its code, as in "DE", and its English name. The list is the text
// "Languages".
struct Language {
  std::string code;
  std::string name;
  std::vector<std::string> fonts;  // that it is written with, when the game's own don't cover it

  void Describe(Fields& f);
  static const std::vector<Language>& All();
  // Empty for a code that is not in the list.
  static std::string NameOf(std::string_view code);
  static std::vector<std::string> FontsOf(std::string_view code);

 private:
  static const Language* Find(std::string_view code);
};

struct LanguageJSON {
  std::vector<Language> languages;

  void Describe(Fields& f);
};
