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

// What the game comes with lists all that can be set, and shows by its value what a setting takes.
Lines ReadStandards() {
  Lines lines;
  ReadFile(Files::Assets() + "/settings.txt", lines);
  return lines;
}

bool IsNumber(std::string_view value) {
  std::int64_t number = 0;
  return types::ReadNumber(value, number);
}
bool IsSwitch(std::string_view value) { return value == "on" || value == "off"; }

// What is wrong with it, if anything.
std::string FaultOf(const std::string& name, const std::string& value, const Lines& standards) {
  const auto standard = standards.find(name);
  if (standard == standards.end()) return "There is no setting " + name;
  if (IsNumber(standard->second) && !IsNumber(value)) return name + " takes a number, not \"" + value + "\"";
  if (IsSwitch(standard->second) && !IsSwitch(value)) return name + " is on or off, not \"" + value + "\"";
  return {};
}

// Some of its lines may come from another version of the game.
void TakePlayersFile(const std::string& path, Lines& lines) {
  Lines own;
  ReadFile(path, own);
  for (const auto& [name, value] : own)
    if (const std::string fault = FaultOf(name, value, lines); fault.empty())
      lines[name] = value;
    else
      Log::Warning("[Setup] " + path + ": " + fault);
}

Lines& Arguments() {
  static Lines& lines = *new Lines;
  return lines;
}

RunState<Lines> ofRun;

const Lines& All() {
  if (ofRun->empty()) {
    *ofRun = ReadStandards();
    TakePlayersFile(Files::Data() + "/settings.txt", *ofRun);
    for (const auto& [name, value] : Arguments()) (*ofRun)[name] = value;
  }
  return *ofRun;
}

}  // namespace

std::string Text(std::string_view name) {
  // Before all else the program asks for its folder: no other one is looked into, or made, for that.
  if (const auto given = Arguments().find(name); ofRun->empty() && given != Arguments().end()) return given->second;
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

std::string TakeArgument(std::string_view argument) {
  Lines given;
  if (!Take(argument, given)) return "A setting needs a \"=\": " + std::string(argument);
  const auto& [name, value] = *given.begin();
  std::string fault = FaultOf(name, value, ReadStandards());
  if (fault.empty()) Arguments()[name] = value;
  return fault;
}

Scope::Scope() : before(Arguments()) {}
Scope::~Scope() { Arguments() = std::move(before); }

}  // namespace Setup
