#include "cloud/Mailbox.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Crowd.h"
#include "cloud/Form.h"
#include "cloud/TreePath.h"
#include "cloud/functions/Friends.h"
#include "cloud/functions/Teams.h"

namespace {

std::string SocialOf(const std::string& player) { return "users/" + player + "/social"; }

// A friend, or somebody of the same team.
bool Knows(const Tree& tree, const std::string& box, const std::string& sender) {
  const std::string player(TreePath::Split(box)[1]);
  if (sender.empty() || sender.find('/') != sender.npos) return false;
  if (tree.Has(Friends::Entry(player, sender))) return true;
  const std::string team = Teams::Of(tree, sender);
  return !team.empty() && tree.Has(Teams::MemberPath(team, player));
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
    &Knows);

}  // namespace

void Mailbox::Put(const Work& work, const std::string& player, Type type, nlohmann::json mail) {
  constexpr std::int64_t ahead = 3'600'000;  // players write that date, too: a clock may be wrong
  const nlohmann::json known = work.tree.Read(SocialOf(player) + "/a");
  const std::int64_t newest = known.is_number_integer() ? known.get<std::int64_t>() : 0;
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
  return static_cast<int>(std::ranges::count_if(
      mails, [type](const nlohmann::json& mail) { return mail.contains("e") && mail["e"] == static_cast<int>(type); }));
}
