#pragma once

#include <string>

// The game's texts (assets/Texts) for pages of the cloud, in the first of a browser's languages that they have.
class PageTexts {
 public:
  // As browsers say it: "de-AT,de;q=0.9,en;q=0.8".
  explicit PageTexts(const std::string& languages);
  std::string Of(const std::string& key) const;
  // For the page's first tag: the language, and the direction in which it's read.
  std::string Attributes() const;

 private:
  bool Read(const std::string& language);

  std::string language, lines;
};
