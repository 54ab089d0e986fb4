/*
 * Splits, lowers and replaces text byte by byte, without regard to locale.
 */
#include "foundation/DataTexts.h"

std::vector<std::string> Utilities::Split(std::string_view text, std::string_view separator) {
  std::vector<std::string> parts;
  // The separator must not be empty, or the text would never get shorter. "a,,b" gives "a", "" and
  // "b".
  for (std::size_t end; (end = text.find(separator)) != std::string_view::npos;
       text.remove_prefix(end + separator.size()))
    parts.emplace_back(text.substr(0, end));
  parts.emplace_back(text);
  return parts;
}

std::string Utilities::ToLower(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower)
    if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
  return lower;
}

std::string Utilities::Replace(std::string text, std::string_view what, std::string_view with) {
  // Going on behind the inserted text keeps a replacement that contains `what` from being replaced
  // again.
  for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
    text.replace(at, what.size(), with);
  return text;
}
