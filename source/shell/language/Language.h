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

  void Describe(Fields& f);
  static const std::vector<Language>& All();
  // Empty for a code that is not in the list.
  static std::string NameOf(std::string_view code);
};

struct LanguageJSON {
  std::vector<Language> languages;

  void Describe(Fields& f);
};
