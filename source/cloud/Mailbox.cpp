#include "cloud/Mailbox.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace {
std::string SocialOf(const std::string& player) { return "users/" + player + "/social"; }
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
}

int Mailbox::Count(const Tree& tree, const std::string& player, Type type) {
  const nlohmann::json mails = tree.Read(SocialOf(player) + "/g");
  return static_cast<int>(std::count_if(mails.begin(), mails.end(), [type](const nlohmann::json& mail) {
    return mail.is_object() && mail.contains("e") && mail["e"] == static_cast<int>(type);
  }));
}
