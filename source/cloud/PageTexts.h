#pragma once

#include <string>

// Pages that the cloud shows in a browser: the game's texts (assets/Texts) in the first of the browser's languages that
// they have, and the game's colours.
class PageTexts {
 public:
  // As browsers say it: "de-AT,de;q=0.9,en;q=0.8".
  explicit PageTexts(const std::string& languages);
  std::string Of(const std::string& key) const;
  std::string Paragraph(const std::string& key) const;
  // All of it. The title is plain text, the rest is made of tags.
  std::string Page(const std::string& title, const std::string& content) const;
  // Plain text, such as a name that a player chose, between tags.
  static std::string Escaped(const std::string& text);

 private:
  bool Read(const std::string& language);

  std::string language, lines;
};
