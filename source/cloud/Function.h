#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

#include "cloud/Work.h"

// What players may not do by writing the tree themselves. One object for each, in the file of its topic
// in functions/:
//   const Function leaveTeam("LeaveTeam", [](const Function::Call& call) -> Function::Result { ... });
// It ends with a Refusal when it can't be done; then nothing that it wrote stays.
class Function {
 public:
  struct Call : Work {
    const std::string name;
    const std::string& caller;  // who is signed in
    const std::string sender;   // the address from which it came; empty on the cloud's own machine
    const nlohmann::json& arguments;
    // One of the arguments, as long as other games read it; a Refusal when there is no such text.
    std::string Text(const char* name) const;
    // The same, or empty.
    std::string TextIfAny(const char* name) const;
  };
  struct Result;
  using Run = Result (*)(const Call&);

  Function(const char* name, Run run);
  // None when there is none of that name.
  static Run Find(const std::string& name);
};
