/*
 * Holds all settings as text in one map, which is read from its file at the first look and written
 * back as a whole. Getters and setters convert between text and the asked type; changes only mark
 * the map until a flush hands it to the disk writer.
 */
#include "engine/Preferences.h"

#include <map>
#include <utility>

#include "engine/DiskWriter.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"

namespace Preferences {
namespace {

using Values = std::map<std::string, std::string, std::less<>>;

struct State {
  Values values;
  bool isRead = false;
  bool isChanged = false;
};
State state;

std::string File() { return Files::Data() + "/preferences.json"; }

Values& All() {
  if (state.isRead) return state.values;
  // Set before reading, so that a file that fails is reported once and not read again at each
  // look.
  state.isRead = true;
  if (const auto text = Files::Read(File())) {
    const std::string error = Json::Read(*text, state.values);
    if (!error.empty()) Log::Error("[Preferences] Not all could be read: " + error);
  }
  return state.values;
}

template <class T>
T Get(std::string_view key, T otherwise) {
  const auto found = All().find(key);
  // The fallback doubles as the place to read into, so a missing key returns it untouched.
  if (found != All().end()) static_cast<const ScalarType&>(TypeOf<T>()).Read(&otherwise, found->second);
  return otherwise;
}

void Set(std::string_view key, std::string value) {
  std::string& old = All()[std::string(key)];
  // A new key begins with empty text, so an empty value can't be told from no change here and
  // counts as one.
  if (old == value && !value.empty()) return;
  old = std::move(value);
  state.isChanged = true;
}

}  // namespace

int GetInt(std::string_view key, int otherwise) { return Get(key, otherwise); }
float GetFloat(std::string_view key, float otherwise) { return Get(key, otherwise); }
std::string GetText(std::string_view key, std::string_view otherwise) { return Get(key, std::string(otherwise)); }
void SetInt(std::string_view key, int value) { Set(key, types::WriteNumber(std::int64_t{value})); }
void SetFloat(std::string_view key, float value) { Set(key, types::WriteNumber(value)); }
void SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

bool Has(std::string_view key) { return All().contains(key); }

void Delete(std::string_view key) {
  const auto found = All().find(key);
  if (found == All().end()) return;
  All().erase(found);
  state.isChanged = true;
}

void DeleteAll() {
  if (!All().empty()) state.isChanged = true;
  All().clear();
}

void Flush() {
  FlushAside();
  DiskWriter::Finish();
}

void FlushAside() {
  // The mark is cleared as the text is handed over, so frames without a change write nothing.
  if (std::exchange(state.isChanged, false)) DiskWriter::Write(File(), Json::Write(state.values));
}

void Reload() {
  // Earlier writes come first, so that the next look finds them in the file. Changes not yet
  // flushed are dropped.
  DiskWriter::Finish();
  state = {};
}

}  // namespace Preferences
