#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>

#include "cloud/Limits.h"

// What stands in the fields of a node that other players' games read: names between blanks, by kind. A dot is the
// node itself.
struct Form {
  const char* numbers = "";  // of 32 bits
  const char* large = "";    // of 64 bits
  const char* times = "";    // milliseconds since 1970, never ahead
  const char* names = "";    // short texts
  const char* texts = "";    // of one line
  const char* lists = "";    // of texts
  const char* flags = "";

  std::string All() const;  // names
  // A value for that field, as it may stay: a long text is cut, and a time that lies ahead becomes the present. None
  // for what no game writes. What is null is removed.
  std::optional<nlohmann::json> Fit(const std::string& field, const nlohmann::json& value, std::int64_t now) const;

  // Of a text as much as takes that many bytes in the tree, and no half letter.
  static std::string Cut(const std::string& text, std::size_t most = Limits::text);
  // A member of what players wrote themselves, where any may be missing or of another kind. Numbers count as texts;
  // else it's empty.
  static std::string Text(const nlohmann::json& node, const char* key, std::size_t most = Limits::text);
  // The same in one line, without signs that would turn the text around it.
  static std::string Line(const std::string& text, std::size_t most = Limits::text);
  // A short one, as it stands in lists.
  static std::string Name(const std::string& text) { return Line(text, Limits::name); }
  static std::string Name(const nlohmann::json& node, const char* key) { return Name(Text(node, key)); }
  static std::int64_t Number(const nlohmann::json& node, const char* key);  // else 0
};
