/*
 * Builds pages from the text file of one language. The constructor keeps the first of the
 * browser's languages for which Read finds a file, or else tries English; Of looks up lines in it,
 * and Paragraph and Page put text between tags.
 */
#include "cloud/PageTexts.h"

#include <algorithm>
#include <sstream>

#include "engine/Files.h"

PageTexts::PageTexts(const std::string& languages) {
  std::istringstream wishes(languages);
  for (std::string wish; std::getline(wishes, wish, ',');) {
    wish.erase(0, std::min(wish.find_first_not_of(' '), wish.size()));
    // "de-AT" and "de;q=0.9" both become "de". Weights aren't compared: the sequence decides.
    if (Read(wish.substr(0, wish.find_first_of("-; ")))) return;
  }
  Read("en");
}

bool PageTexts::Read(const std::string& wish) {
  // The wish comes from outside and becomes part of a path, so only two Latin letters get through.
  if (wish.size() != 2 || !std::ranges::all_of(wish, [](char c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }))
    return false;
  std::string code = wish;
  // Clearing this bit makes a small letter a capital: "de" leads to "DE.txt".
  for (char& c : code) c = static_cast<char>(c & ~0x20);
  const auto text = Files::Read(Files::Assets() + "/Texts/" + (code == "JA" ? "JP" : code) + ".txt");
  if (!text) return false;
  language = wish;
  lines = *text;
  return true;
}

std::string PageTexts::Of(const std::string& key) const {
  // With the line break in front, a key isn't found as the end of a longer one.
  const std::string start = "\n" + key + " = ";
  const std::size_t place = lines.find(start);
  if (place == lines.npos) return {};
  const std::size_t begin = place + start.size();
  // Without a further line break the length is larger than what is left, and substr stops at the
  // end.
  return lines.substr(begin, lines.find('\n', begin) - begin);
}

std::string PageTexts::Paragraph(const std::string& key) const { return "<p>" + Escaped(Of(key)) + "</p>"; }

std::string PageTexts::Page(const std::string& title, const std::string& content) const {
  constexpr const char* style =
      "body{font:20px sans-serif;max-width:36em;margin:3em auto;padding:0 1em;color:#4a2a5c;background:#fff6e5}"
      "h1{font-size:1.5em}code{display:block;padding:1em;border-radius:1em;background:#fff;overflow-wrap:anywhere;"
      "direction:ltr;user-select:all}";
  return "<!doctype html><html lang=\"" + language + "\" dir=\"" + (language == "ar" ? "rtl" : "ltr") +
         "\"><meta charset=\"utf-8\"><meta name=\"viewport\" content=\"width=device-width\">"
         "<title>Lorvane</title><style>" +
         style + "</style><h1>" + Escaped(title) + "</h1>" + content;
}

// Each of the five signs becomes its number, so '<' turns into "&#60;".
std::string PageTexts::Escaped(const std::string& text) {
  std::string escaped;
  for (const char c : text) {
    if (std::string_view("<>&\"'").find(c) == std::string_view::npos)
      escaped += c;
    else
      escaped += "&#" + std::to_string(c) + ";";
  }
  return escaped;
}
