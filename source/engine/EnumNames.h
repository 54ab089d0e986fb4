/*
 * Gives enumerators their names as text, without a table written by hand. MemberName is
 * instantiated for a candidate number and cuts the name out of the signature that the compiler
 * prints for it; Collect keeps the numbers for which a name came out. EnumMembers holds that list
 * for an enumeration, and EnumName searches it.
 */
#pragma once

#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// Names of an enumeration's members, read off the compiler: members from -1 to 127.
template <class E>
  requires std::is_enum_v<E>
const std::vector<std::pair<int, std::string_view>>& EnumMembers();

template <class E>
std::string_view EnumName(E value) {
  for (auto [number, name] : EnumMembers<E>())
    if (number == static_cast<int>(value)) return name;
  // A number without a name, or outside -1 to 127, gives an empty text.
  return {};
}

namespace enums {

// "... [E = Side, V = Side::Top]" for a member, "... V = (Side)9]" for a number without one.
template <class E, E V>
constexpr std::string_view MemberName() {
  constexpr std::string_view text = __PRETTY_FUNCTION__;
  constexpr std::size_t start = text.rfind("V = ") + 4;
  constexpr std::string_view value = text.substr(start, text.size() - start - 1);
  // In "Side::Top" the last colon is at 5, so the name starts at 6. Without a colon npos + 1 wraps
  // to 0 and the whole text stays.
  constexpr std::string_view name = value.substr(value.rfind(':') + 1);
  return name.find(')') == name.npos ? name : std::string_view();
}

template <class E, int... I>
std::vector<std::pair<int, std::string_view>> Collect(std::integer_sequence<int, I...>) {
  std::vector<std::pair<int, std::string_view>> members;
  const auto add = [&](int number, std::string_view name) {
    if (!name.empty()) members.emplace_back(number, name);
  };
  (add(I - 1, MemberName<E, static_cast<E>(I - 1)>()), ...);
  return members;
}

}  // namespace enums

template <class E>
  requires std::is_enum_v<E>
const std::vector<std::pair<int, std::string_view>>& EnumMembers() {
  static const auto members = enums::Collect<E>(std::make_integer_sequence<int, 129>());
  return members;
}
