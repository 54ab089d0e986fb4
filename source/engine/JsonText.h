#pragma once

#include <string>

class Type;
template <class T>
const Type& TypeOf();

// Any JSON value, kept as its text: for what is passed on without being understood.
struct JsonText {
  std::string json = "null";
  friend bool operator==(const JsonText&, const JsonText&) = default;
};
template <>
const Type& TypeOf<JsonText>();
