/*
 * Keeps a table of functions by name. Function objects enter themselves when they are constructed,
 * and Find looks them up; a second one of the same name replaces the first.
 */
#include "cloud/Function.h"

#include <map>
#include <nlohmann/json.hpp>

#include "cloud/Form.h"
#include "cloud/Refusal.h"

namespace {
// Made at first use, since global Function objects in other files may be constructed before any
// global here.
std::map<std::string, Function::Run>& AllFunctions() {
  static std::map<std::string, Function::Run> all;
  return all;
}
}  // namespace

std::string Function::Call::Text(const char* name) const {
  const auto found = arguments.is_object() ? arguments.find(name) : arguments.end();
  // Checked here because Form::Text would also take a number for a text.
  if (found == arguments.end() || !found->is_string())
    throw Refusal{400, std::string("there is no text \"") + name + "\""};
  return TextIfAny(name);
}

std::string Function::Call::TextIfAny(const char* name) const { return Form::Text(arguments, name); }

Function::Function(const char* name, Run run) { AllFunctions()[name] = run; }

Function::Run Function::Find(const std::string& name) {
  const auto found = AllFunctions().find(name);
  return found == AllFunctions().end() ? nullptr : found->second;
}
