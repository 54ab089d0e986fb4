#pragma once

#include <doctest/doctest.h>

#include <string>
#include <string_view>

#include "engine/Fields.h"

// The text of a value in the message of a failed check.
template <class T>
std::string Shown(const T& value) {
  if constexpr (std::is_enum_v<T>)
    return std::string(EnumName(value));
  else if constexpr (std::is_convertible_v<const T&, std::string_view>)
    return std::string(std::string_view(value));
  else if constexpr (!std::is_class_v<T>)
    return doctest::toString(value).c_str();
  else if constexpr (requires { value.ToString(); })
    return value.ToString();
  else if constexpr (requires { value.Iso(); })
    return value.Iso();
  else if constexpr (requires { types::Write(value); })
    return types::Write(value);
  else if constexpr (requires { value.WasSet(); })
    return Shown(value.Get());
  else if constexpr (requires { value.has_value(); })
    return value ? Shown(*value) : "nothing";
  else if constexpr (requires { value.second; })
    return Shown(value.first) + ": " + Shown(value.second);
  else if constexpr (requires { value.begin(); }) {
    std::string list;
    for (const auto& element : value) {
      // Texts below each other, as they may be the rows of a board.
      if constexpr (std::is_convertible_v<decltype(element), std::string_view>)
        list += "\n  " + Shown(element);
      else
        list += (list.empty() ? "" : ", ") + Shown(element);
    }
    return "[" + list + "]";
  } else
    return "{?}";
}

// doctest alone shows {?} for lists, cells, points, dates and references. Every test includes this
// header in its place.
template <class T>
  requires(std::is_class_v<T> && !doctest::detail::has_insertion_operator<T>::value)
struct doctest::StringMaker<T> {
  static String convert(const T& value) { return Shown(value).c_str(); }
};
