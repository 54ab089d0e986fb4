// Friends: who came by an invitation, and what friends see of each other.

#include "cloud/functions/Friends.h"

#include "cloud/Crowd.h"
#include "cloud/Form.h"
#include "cloud/FunctionResult.h"
#include "cloud/Refusal.h"
#include "cloud/Shares.h"
#include "cloud/Tree.h"

namespace {

constexpr std::size_t mostFriends = 300;

void CheckId(const std::string& id) {
  if (id.empty() || id.find('/') != std::string::npos) throw Refusal{400, "no such id"};
}

// An invitation makes anybody a friend. Whom the player has ever sent something stays.
const Crowd friendLists("users/*/social/e", mostFriends, {"b", "c", "d"},
                        [](const std::string&, const nlohmann::json& entry) -> std::optional<Crowd::Place> {
                          if (Form::Number(entry, "b") || Form::Number(entry, "c")) return {};
                          return Crowd::Place{.time = Form::Number(entry, "d")};
                        });

// By id, with whether the caller took the reward for the friend. As many as a list keeps.
const Function friendsNews("GetAndUpdateFriendsData", [](const Function::Call& call) -> Function::Result {
  if (!call.arguments.is_array()) throw Refusal{400, "a list of ids is needed"};
  nlohmann::json found = nlohmann::json::object();
  for (const nlohmann::json& id : call.arguments) {
    CheckId(id.is_string() ? id.get<std::string>() : "");
    if (found.size() >= mostFriends || found.contains(id)) continue;
    nlohmann::json entry = Friends::Describe(call.tree, id);
    if (entry.is_null()) continue;
    entry["k"] = call.tree.Read(Friends::Entry(call.caller, id) + "/k") == true;
    found[id.get<std::string>()] = std::move(entry);
  }
  return {.data = found};
});

// The caller came by an invitation: both find each other in their lists. Once friends, they stay as they are.
const Function invited("UpdateFriends", [](const Function::Call& call) -> Function::Result {
  const std::string inviter = call.TextIfAny("inviteId");
  CheckId(inviter);
  if (inviter == call.caller || !call.tree.Has("users/" + inviter + "/public"))
    throw Refusal{404, "there is no such player"};
  if (call.tree.Has(Friends::Entry(call.caller, inviter))) return {};
  // Guests at one address could push all others out of a list.
  constexpr int aDay = 20;
  if (!Shares::Take(call, call.sender, "friends of " + inviter, aDay, Shares::Tomorrow(call)))
    throw Refusal{429, "too many came to this player from there today"};

  nlohmann::json mine = Friends::Describe(call.tree, call.caller), theirs = Friends::Describe(call.tree, inviter);
  mine.update({{"a", Form::Name(call.arguments, "my_name")},
               {"f", Form::Name(call.arguments, "my_level")},
               {"g", Form::Name(call.arguments, "my_facebook_id")},
               {"n", Form::Name(call.arguments, "profileFaceName")},
               {"l", true}});
  theirs["m"] = true;
  for (nlohmann::json* entry : {&mine, &theirs}) (*entry)["d"] = (*entry)["h"] = call.now;
  call.Write({{Friends::Entry(inviter, call.caller), mine},
              {Friends::Entry(call.caller, inviter), theirs},
              {"users/" + inviter + "/social/f", call.now},
              {"users/" + call.caller + "/social/f", call.now}});
  for (const std::string& player : {inviter, call.caller}) friendLists.Limit(call, "users/" + player + "/social/e");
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
  return {{"a", Form::Name(profile, "a")}, {"f", Form::Name(profile, "b")}, {"g", Form::Name(profile, "g")},
          {"i", Form::Name(played, "ap")}, {"j", Form::Name(played, "d")},  {"n", Form::Name(profile, "o")}};
}
