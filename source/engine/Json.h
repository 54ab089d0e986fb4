#pragma once

#include <string>
#include <string_view>

#include "engine/Fields.h"

// Writes and reads anything that lists its members. Members keep their order, absent values are
// null; a missing member keeps its value, unknown ones are skipped. Enumerations are numbers, as
// keys of a map names.
namespace Json {

std::string Write(const Type& type, const void* value);
// An empty text when all went well, else what was wrong; members read before that keep their new
// values, so read into a copy where that matters.
std::string Read(std::string_view json, const Type& type, void* value);

template <class T>
std::string Write(const T& value) {
  return Write(TypeOf<T>(), &value);
}
template <class T>
std::string Read(std::string_view json, T& value) {
  return Read(json, TypeOf<T>(), &value);
}

// A text between quotes, with all that needs it escaped.
std::string Quote(std::string_view text);
bool IsValid(std::string_view json);

// Form of dates that are stored as whole milliseconds since 1970:
//   f("af", lastTimeLivesChanged, Json::milliseconds);
extern const Type& milliseconds;

}  // namespace Json
