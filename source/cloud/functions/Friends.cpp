// Friends: who came by an invitation, and what friends see of each other.

#include "cloud/functions/Friends.h"

#include "cloud/Crowd.h"
#include "cloud/Form.h"
#include "cloud/FunctionResult.h"
#include "cloud/Refusal.h"
#include "cloud/Shares.h"
#include "cloud/Tree.h"
#include "cloud/simulated/Neighbours.h"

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

std::vector<nlohmann::json> Describe(const Tree& tree, const std::vector<std::string>& ids) {
  std::vector<std::string> profiles, records;
  for (const std::string& id : ids) {
    profiles.push_back("users/" + id + "/public");
    records.push_back("users/" + id + "/private");
  }
  const std::vector<nlohmann::json> shown = tree.ReadValues(profiles, {"a", "b", "g", "o"}),
                                    played = tree.ReadValues(records, {"ap", "d"});
  std::vector<nlohmann::json> described(ids.size());
  for (std::size_t i = 0; i < ids.size(); ++i)
    if (shown[i].is_object())
      described[i] = {{"a", Form::Name(shown[i], "a")},  {"f", Form::Name(shown[i], "b")},
                      {"g", Form::Name(shown[i], "g")},  {"i", Form::Name(played[i], "ap")},
                      {"j", Form::Name(played[i], "d")}, {"n", Form::Name(shown[i], "o")}};
  return described;
}

// By id, with whether the caller took the reward for the friend. As many as a list keeps.
const Function friendsNews("GetAndUpdateFriendsData", [](const Function::Call& call) -> Function::Result {
  if (!call.arguments.is_array()) throw Refusal{400, "a list of ids is needed"};
  std::vector<std::string> ids, entries;
  for (const nlohmann::json& id : call.arguments) {
    CheckId(id.is_string() ? id.get<std::string>() : "");
    if (ids.size() == mostFriends) continue;
    ids.push_back(id);
    entries.push_back(Friends::Entry(call.caller, id));
  }
  const std::vector<nlohmann::json> known = call.tree.ReadValues(entries, {"k"});
  std::vector<nlohmann::json> friends = Describe(call.tree, ids);
  nlohmann::json found = nlohmann::json::object();
  for (std::size_t i = 0; i < ids.size(); ++i) {
    if (friends[i].is_null()) continue;
    friends[i]["k"] = known[i].is_object() && known[i].value("k", nlohmann::json()) == true;
    found[ids[i]] = std::move(friends[i]);
  }
  return {.data = found};
});

void Add(const Work& work, const std::string& player, const std::string& other, const nlohmann::json& entry) {
  work.Write({{Friends::Entry(player, other), entry}, {"users/" + player + "/social/f", work.now}});
  friendLists.Limit(work, "users/" + player + "/social/e");
}

// The caller came by an invitation: both find each other in their lists. What a list has stays as it is; one that has
// lost the other gets them back.
const Function invited("UpdateFriends", [](const Function::Call& call) -> Function::Result {
  const std::string inviter = call.TextIfAny("inviteId");
  CheckId(inviter);
  if (inviter == call.caller || !call.tree.Has("users/" + inviter + "/public"))
    throw Refusal{404, "there is no such player"};
  Neighbours::Came(call, inviter);
  const bool isKnown = call.tree.Has(Friends::Entry(inviter, call.caller)),
             knows = call.tree.Has(Friends::Entry(call.caller, inviter));
  if (isKnown && knows) return {};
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
  if (!isKnown) Add(call, inviter, call.caller, mine);
  if (!knows) Add(call, call.caller, inviter, theirs);
  return {};
});

}  // namespace

std::string Friends::Entry(const std::string& player, const std::string& other) {
  return "users/" + player + "/social/e/" + other;
}

nlohmann::json Friends::Describe(const Tree& tree, const std::string& id) { return ::Describe(tree, {id})[0]; }
