/*
 * Writes mails into a player's box, each under a key made from its date, and counts them by kind.
 * Put chooses the date, has PutAt write the mail and then notes the date in `a`; PutAt alone
 * leaves `a` as it is. After each mail PutAt has `boxes` limit the box, which learns time, sender
 * and acquaintances from the functions given to it.
 */
#include "cloud/Mailbox.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Crowd.h"
#include "cloud/Form.h"
#include "cloud/TreePath.h"
#include "cloud/functions/Teams.h"

namespace {

std::string SocialOf(const std::string& player) { return "users/" + player + "/social"; }

// Friends and team mates.
std::set<std::string> Known(const Tree& tree, const std::string& box) {
  constexpr std::size_t most = 2000;  // in values; three hundred friends take a quarter
  // The box is users/<player>/social/g, so the second part is its owner.
  const std::string player(TreePath::Split(box)[1]);
  std::set<std::string> known = Teams::Members(tree, Teams::Of(tree, player));
  const nlohmann::json friends = tree.ReadFields(SocialOf(player) + "/e", {}, most);
  for (const auto& [id, entry] : friends.items()) known.insert(id);
  return known;
}

// Only what players send.
constexpr std::size_t mostLetters = 100;
const Crowd boxes(
    "users/*/social/g", mostLetters, {"a", "e", "h"},
    [](const std::string&, const nlohmann::json& mail) -> std::optional<Crowd::Place> {
      const std::int64_t type = Form::Number(mail, "e");
      if (type != Mailbox::Request && type != Mailbox::Heart) return {};
      return Crowd::Place{.time = Form::Number(mail, "h"), .sender = Form::Text(mail, "a")};
    },
    &Known);

}  // namespace

void Mailbox::Put(const Work& work, const std::string& player, Type type, nlohmann::json mail) {
  constexpr std::int64_t ahead = 3'600'000;  // players write that date, too: a clock may be wrong
  const nlohmann::json known = work.tree.Read(SocialOf(player) + "/a");
  const std::int64_t newest = known.is_number_integer() ? known.get<std::int64_t>() : 0;
  // If now and the newest date are both 1000, this one gets 1001; the same date would also mean
  // the same key and overwrite the earlier mail. A newest date an hour or more ahead is ignored,
  // or one wrong clock would push all later mails into the future.
  const std::int64_t date = newest < work.now + ahead ? std::max(work.now, newest + 1) : work.now;
  PutAt(work, player, type, std::move(mail), date);
  work.Write({{SocialOf(player) + "/a", date}});
}

void Mailbox::PutAt(const Work& work, const std::string& player, Type type, nlohmann::json mail, std::int64_t date) {
  mail.update({{"e", type}, {"h", date}});
  work.Write({{SocialOf(player) + "/g/mail_" + std::to_string(date), mail}});
  boxes.Limit(work, SocialOf(player) + "/g");
}

int Mailbox::Count(const Tree& tree, const std::string& player, Type type) {
  const nlohmann::json mails = tree.ReadFields(SocialOf(player) + "/g", {"e"});
  // An entry may lack its kind, and reading a missing member of a constant object is undefined, so
  // `contains` comes first.
  return static_cast<int>(std::ranges::count_if(
      mails, [type](const nlohmann::json& mail) { return mail.contains("e") && mail["e"] == static_cast<int>(type); }));
}
