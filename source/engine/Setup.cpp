#include "engine/Setup.h"

#include <map>
#include <sstream>

#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/RunState.h"

namespace Setup {
namespace {

using Lines = std::map<std::string, std::string, std::less<>>;

bool Take(std::string_view line, Lines& lines) {
  const std::size_t sign = line.find('=');
  if (sign == line.npos) return false;
  lines[std::string(types::Trim(line.substr(0, sign)))] = types::Trim(line.substr(sign + 1));
  return true;
}

// A remark is a line that begins with "#".
void ReadFile(const std::string& path, Lines& lines) {
  std::istringstream file(Files::Read(path).value_or(""));
  for (std::string line; std::getline(file, line);)
    if (!types::Trim(line).empty() && !types::Trim(line).starts_with('#') && !Take(line, lines))
      Log::Error("[Setup] " + path + ": no \"=\" in: " + line);
}

Lines& Arguments() {
  static Lines& lines = *new Lines;
  return lines;
}

RunState<Lines> ofRun;

const Lines& All() {
  if (ofRun->empty()) {
    ReadFile(Files::Assets() + "/settings.txt", *ofRun);
    ReadFile(Files::Data() + "/settings.txt", *ofRun);
    for (const auto& [name, value] : Arguments()) (*ofRun)[name] = value;
  }
  return *ofRun;
}

}  // namespace

std::string Text(std::string_view name) {
  const auto found = All().find(name);
  if (found != All().end()) return found->second;
  Log::Error("[Setup] There is no setting " + std::string(name));
  return {};
}

int Number(std::string_view name) {
  std::int64_t number = 0;
  if (!types::ReadNumber(Text(name), number)) Log::Error("[Setup] " + std::string(name) + " is no number");
  return static_cast<int>(number);
}

bool IsOn(std::string_view name) { return Text(name) == "on"; }

void Set(std::string_view name, std::string_view value) {
  All();
  (*ofRun)[std::string(name)] = value;
}

bool TakeArguments(int count, const char* const* arguments) {
  for (int i = 0; i < count; ++i)
    if (!Take(arguments[i], Arguments())) return false;
  return true;
}

Scope::Scope() : before(Arguments()) {}
Scope::~Scope() { Arguments() = std::move(before); }

}  // namespace Setup
