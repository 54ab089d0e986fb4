// What players may know of each other.

#include "cloud/FunctionResult.h"
#include "cloud/Refusal.h"
#include "cloud/Tree.h"

namespace {

// This cloud serves one country, which its seeds name.
const Function country("GetPlayerCountry", [](const Function::Call& call) -> Function::Result {
  return {.data = call.tree.Read("server/country")};
});

// By id, under the keys of a list of friends: name, account, level, room picture.
const Function friends("GetAndUpdateFriendsData", [](const Function::Call& call) -> Function::Result {
  if (!call.arguments.is_array()) throw Refusal{400, "a list of ids is needed"};
  nlohmann::json found = nlohmann::json::object();
  for (const nlohmann::json& id : call.arguments) {
    if (!id.is_string() || id.get<std::string>().find('/') != std::string::npos) throw Refusal{400, "no such id"};
    const nlohmann::json profile = call.tree.Read("users/" + id.get<std::string>() + "/public");
    if (!profile.is_object()) continue;
    nlohmann::json& entry = found[id.get<std::string>()];
    entry = {{"a", profile.value("a", "")}, {"g", profile.value("g", "")}, {"n", profile.value("o", "")}};
    entry["f"] = std::to_string(profile.value("b", 0));
  }
  return {.data = found};
});

}  // namespace
