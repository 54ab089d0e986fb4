#include "cloud/Function.h"

#include <map>

namespace {
std::map<std::string, Function::Run>& All() {
  static std::map<std::string, Function::Run> all;
  return all;
}
}  // namespace

Function::Function(const char* name, Run run) { All()[name] = run; }

Function::Run Function::Find(const std::string& name) {
  const auto found = All().find(name);
  return found == All().end() ? nullptr : found->second;
}
