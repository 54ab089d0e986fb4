#include "cloud/Rights.h"

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <set>

#include "cloud/Refusal.h"
#include "cloud/TreePath.h"
#include "cloud/functions/Teams.h"

namespace {

void CheckPlayer(const std::string& player) {
  if (player.empty()) throw Refusal{401, "nobody is signed in"};
}

// --- What players may read

Refusal NotYoursToRead() { return {403, "this is not yours to read"}; }

// With all that lies below them.
constexpr std::array readable{"users/$uid",     "users/*/public", "content",     "config",        "trackLevel",
                              "localization",   "tournament",     "freeDecor",   "dreamVazaFeed", "team/info",
                              "team/members/*", "team/players/*", "team/chat/*", "team/online/*"};

bool MayRead(const std::string& player, const std::string& path) {
  return std::ranges::any_of(readable, [&](const char* nodes) {
    return TreePath::Fits(TreePath::First(path, TreePath::Split(nodes).size()), nodes, player);
  });
}

// All of that small node is read: then nobody has to be asked again for the next line.
bool IsMember(const Tree& tree, const std::string& team, const std::string& player) {
  return !tree.ReadStored(Teams::MemberPath(team, player)).is_null();
}

// --- What players may write

const nlohmann::json& Child(const nlohmann::json& node, const std::string& key) {
  static const nlohmann::json none;
  const auto found = node.is_object() ? node.find(key) : node.end();
  return found == node.end() ? none : *found;
}

}  // namespace

// A node that a player has changed.
struct Rights::Change {
  const std::string& player;
  const Tree& tree;                       // as it is now
  const std::vector<std::string>& names;  // one for each "*"
  const nlohmann::json &before, &after;   // null: there is none
};

namespace {

using Rights::Change, Rights::Right;

bool IsThere(const Change& node) { return !node.after.is_null(); }

// To others go requests for a heart, and hearts. What was sent stays as it is. Letters called 0, 1 and so on would read
// back as a list, which no game takes for a mailbox.
bool IsAboutHearts(const Change& mail) {
  if (TreePath::IsPlace(mail.names[1])) return false;
  const nlohmann::json &type = Child(mail.after, "e"), &items = Child(mail.after, "d");
  return mail.before.is_null() && Child(mail.after, "a") == mail.player && (type == 1 || type == 2) &&
         (items.is_null() || items == nlohmann::json{"1 lives"});
}

// Points don't fall: a device that hasn't heard of another's levels would take them away.
bool IsInTournament(const Change& entry) {
  const nlohmann::json &before = Child(entry.before, "progress"), &after = Child(entry.after, "progress");
  const bool falls = before.is_number() && after.is_number() && after < before;
  return !falls && entry.tree.Has("tournament/settings/" + entry.names[0]);
}

// The cloud gives places in rooms.
bool IsPlaced(const Change& row) { return !row.before.is_null(); }
bool IsRanked(const Change& row) { return row.before.contains("rank"); }

bool IsLeader(const Change& team) { return Child(team.before, "leader") == team.player; }

bool IsMember(const Change& change) { return IsMember(change.tree, change.names[0], change.player); }

bool IsPresence(const Change& presence) { return presence.after.is_null() || IsMember(presence); }

bool HasAllHearts(const nlohmann::json& line) {
  return Child(line, "type") == Teams::RequestLives && Child(line, "livesRecieved").size() >= Teams::mostHearts;
}

// Everybody writes plain lines of their own, whose keys are times. Who has left the team may still remove them. Of
// others members remove only what is done.
bool IsOwnLine(const Change& line) {
  const auto isOwn = [&](const nlohmann::json& state) { return Child(state, "userId") == line.player; };
  if (line.after.is_null()) return isOwn(line.before) || (IsMember(line) && HasAllHearts(line.before));
  const std::string& key = line.names[1];
  return key.size() == 13 && key.find_first_not_of("0123456789") == key.npos && isOwn(line.after) &&
         Child(line.after, "type") == Teams::Message && (line.before.is_null() || isOwn(line.before)) && IsMember(line);
}

constexpr std::array rights{
    Right{"users/$uid"},
    // Others' mailboxes: when the last mail came, and the mails.
    Right{"users/*/social/a", {.times = "."}, IsThere},
    Right{"users/*/social/g/*", {.numbers = "e", .times = "h", .names = "a b c f g", .lists = "d"}, IsAboutHearts},

    Right{"tournament/*/players/$uid",
          {.numbers = "progress",
           .names = "playerName facebookId currentLeague profileFaceName",
           .flags = "hasFreeDecor"},
          IsInTournament},
    Right{"tournament/*/rooms/*/roomIds/*/players/$uid",
          {.numbers = "progress", .names = "profileFaceName", .flags = "hasFreeDecor"},
          IsPlaced,
          false,
          IsRanked},

    Right{"team/info/*",
          {.numbers = "required_level", .large = "open_index", .texts = "badge description", .flags = "open"},
          IsLeader},
    Right{"team/players/$uid", {.numbers = "ap leaveCounter"}},
    Right{"team/online/*/$uid", {.times = "."}, IsPresence},
    Right{"team/chat/*/*", {.numbers = "type", .texts = "userId message"}, IsOwnLine, true},

    Right{"freeDecor/players/$uid", {.names = "playerName facebookId profileFaceName"}},
    Right{"dreamVazaFeed/feed_submission/$uid", {.names = "playerName facebookId backendUserId"}},
    Right{"__WARNING__/RestoreFailed/$uid"},
};

// A node that is written, and by which right.
struct Place {
  const Right* right = nullptr;
  std::vector<std::string> names = {};
  nlohmann::json before = {};
};

Refusal NotYours() { return {403, "this is not yours to write"}; }

// The node that the path is or lies in.
std::string FindNode(const std::string& player, const std::string& path, Place& place) {
  for (const Right& right : rights) {
    std::string node = TreePath::First(path, TreePath::Split(right.nodes).size());
    if (!TreePath::Fits(node, right.nodes, player, &place.names)) continue;
    place.right = &right;
    return node;
  }
  throw NotYours();
}

// A value that stands where the nodes' parents have to be would be lost. In mailboxes no game has any, and who put one
// there would stop all that their friends send, since that goes to all of them at once.
void CheckParents(const Tree& tree, const std::set<std::string>& nodes) {
  std::set<std::string> parents;
  for (const std::string& node : nodes)
    if (!node.starts_with("users/"))
      for (std::size_t depth = TreePath::Split(node).size() - 1; depth > 0; --depth)
        parents.insert(TreePath::First(node, depth));
  if (tree.HasValue(parents)) throw Refusal{403, "this would remove what isn't yours"};
}

// By name; a plain value is the field ".".
nlohmann::json FieldsOf(const nlohmann::json& node) {
  if (node.is_null()) return nlohmann::json::object();
  return node.is_object() && !node.empty() ? node : nlohmann::json{{".", node}};
}

// Other games have to be able to read what was changed. Gives what has to be cut for that, by path, or throws a
// Refusal.
Tree::Values FitFields(const Right& right, const std::string& node, const Change& change, std::int64_t now) {
  Tree::Values cut;
  const nlohmann::json after = FieldsOf(change.after);
  // A plain value takes the place of whatever was there.
  const nlohmann::json before = after.contains(".") ? nlohmann::json::object() : FieldsOf(change.before);
  std::set<std::string> names;
  for (const nlohmann::json* state : {&before, &after})
    for (const auto& [name, value] : state->items()) names.insert(name);
  for (const std::string& name : names) {
    const nlohmann::json& value = Child(after, name);
    if (value == Child(before, name)) continue;
    const auto fit = right.fields.Fit(name, value, now);
    if (!fit) throw Refusal{403, "this is not yours to write, or no game could read it: " + name};
    if (*fit != value) cut[name == "." ? node : TreePath::Join(node, name)] = *fit;
  }
  return cut;
}

}  // namespace

void Rights::CheckListen(const std::string& player, const std::string& path) {
  CheckPlayer(player);
  if (!MayRead(player, path)) throw NotYoursToRead();
}

void Rights::CheckRead(const std::string& player, const Tree& tree, const std::string& path) {
  CheckListen(player, path);
  if (!Hears(player, tree, path)) throw NotYoursToRead();
}

bool Rights::Hears(const std::string& player, const Tree& tree, const std::string& path) {
  const bool isForMembers = path.starts_with("team/chat/") || path.starts_with("team/online/");
  return !isForMembers || IsMember(tree, std::string(TreePath::Split(path)[2]), player);
}

void Rights::CheckPlaces(const std::string& player, const Tree::Values& values) {
  CheckPlayer(player);
  Place place;
  for (const auto& [path, value] : values) FindNode(player, path, place);
}

void Rights::CheckedWrite(const std::string& player, Tree& tree, const Tree::Values& values, std::int64_t now) {
  std::set<std::string> nodes;
  std::map<std::string, Place> places;
  for (const auto& [path, value] : values) {
    Place place;
    const std::string node = FindNode(player, path, place);
    if (!place.right->isGiven && place.right->fields.All().empty()) continue;
    nodes.insert(node);
    places.emplace(node, std::move(place));
  }
  CheckParents(tree, nodes);
  tree.ForEach(nodes, [&](const std::string& node) { places[node].before = tree.ReadStored(node); });
  tree.Write(values, now);
  tree.ForEach(nodes, [&](const std::string& node) {
    const Place& place = places[node];
    const nlohmann::json after = tree.ReadStored(node);
    const Change change{player, tree, place.names, place.before, after};
    if (place.right->isGiven && !place.right->isGiven(change)) throw NotYours();
    if (place.right->isOver && place.right->isOver(change)) return tree.Write({{node, place.before}}, now);
    const bool isFree = place.right->fields.All().empty() || (place.right->isRemovable && after.is_null());
    if (!isFree) tree.Write(FitFields(*place.right, node, change, now), now);
  });
}

std::span<const Rights::Right> Rights::All() { return rights; }
