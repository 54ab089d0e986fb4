#pragma once

#include <span>
#include <string_view>

// What the help page says about each kind of obstacle.
struct GameHelperDataRow {
  std::string_view _Id;  // name of its template
  std::string_view _Sprite;
  std::string_view _Description;  // shown when the key has no text
  std::string_view _Key;
};

namespace GameHelperData {
std::span<const GameHelperDataRow> Rows();
// The row of a content, or none.
const GameHelperDataRow* Find(std::string_view id);
}  // namespace GameHelperData
