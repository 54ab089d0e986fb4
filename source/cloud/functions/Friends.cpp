// Friends: who came by an invitation, and what friends see of each other.

#include "cloud/functions/Friends.h"

#include "cloud/FunctionResult.h"
#include "cloud/Refusal.h"
#include "cloud/Tree.h"

namespace {

// Players write their records themselves, so any member may be missing or of another kind.
std::string Text(const nlohmann::json& node, const char* key) {
  const auto found = node.is_object() ? node.find(key) : node.end();
  if (found == node.end() || found->is_structured() || found->is_null()) return {};
  return found->is_string() ? found->get<std::string>() : found->dump();
}

void CheckId(const std::string& id) {
  if (id.empty() || id.find('/') != std::string::npos) throw Refusal{400, "no such id"};
}

// By id, with whether the caller took the reward for the friend.
const Function news("GetAndUpdateFriendsData", [](const Function::Call& call) -> Function::Result {
  if (!call.arguments.is_array()) throw Refusal{400, "a list of ids is needed"};
  nlohmann::json found = nlohmann::json::object();
  for (const nlohmann::json& id : call.arguments) {
    CheckId(id.is_string() ? id.get<std::string>() : "");
    nlohmann::json entry = Friends::Describe(call.tree, id);
    if (entry.is_null()) continue;
    entry["k"] = call.tree.Read(Friends::Entry(call.caller, id) + "/k") == true;
    found[id.get<std::string>()] = std::move(entry);
  }
  return {.data = found};
});

// The caller came by an invitation: both find each other in their lists. Once friends, they stay as they are.
const Function invited("UpdateFriends", [](const Function::Call& call) -> Function::Result {
  const std::string inviter = Text(call.arguments, "inviteId");
  CheckId(inviter);
  if (inviter == call.caller || !call.tree.Has("users/" + inviter + "/public"))
    throw Refusal{404, "there is no such player"};
  if (call.tree.Has(Friends::Entry(call.caller, inviter))) return {};

  nlohmann::json mine = Friends::Describe(call.tree, call.caller), theirs = Friends::Describe(call.tree, inviter);
  mine.update({{"a", Text(call.arguments, "my_name")},
               {"f", Text(call.arguments, "my_level")},
               {"g", Text(call.arguments, "my_facebook_id")},
               {"n", Text(call.arguments, "profileFaceName")},
               {"l", true}});
  theirs["m"] = true;
  for (nlohmann::json* entry : {&mine, &theirs}) (*entry)["d"] = (*entry)["h"] = call.now;
  call.Write({{Friends::Entry(inviter, call.caller), mine},
              {Friends::Entry(call.caller, inviter), theirs},
              {"users/" + inviter + "/social/f", call.now},
              {"users/" + call.caller + "/social/f", call.now}});
  return {};
});

}  // namespace

std::string Friends::Entry(const std::string& player, const std::string& other) {
  return "users/" + player + "/social/e/" + other;
}

nlohmann::json Friends::Describe(const Tree& tree, const std::string& id) {
  const std::string player = "users/" + id;
  const nlohmann::json profile = tree.ReadValues(player + "/public", {"a", "b", "g", "o"});
  if (!profile.is_object()) return nullptr;
  const nlohmann::json played = tree.ReadValues(player + "/private", {"ap", "d"});
  return {{"a", Text(profile, "a")}, {"f", Text(profile, "b")}, {"g", Text(profile, "g")},
          {"i", Text(played, "ap")}, {"j", Text(played, "d")},  {"n", Text(profile, "o")}};
}
