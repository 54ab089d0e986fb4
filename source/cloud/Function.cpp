#include "cloud/Function.h"

#include "cloud/FunctionResult.h"
#include "cloud/Tree.h"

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

void Function::Call::Write(const std::map<std::string, nlohmann::json>& values) const {
  tree.Write(values, now);
  for (const auto& value : values) written.insert(value);
}
