#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

#include "cloud/Work.h"

// The mails that the cloud itself puts into a player's box, in the form of the game's `Mail`.
namespace Mailbox {

enum Type { Letter, Request, Heart, Present };

// Each gets a later date than those before, since games listen for what is newer than all they know.
void Put(const Work& work, const std::string& player, Type type, nlohmann::json mail);
// Above all that came since that date.
void PutAt(const Work& work, const std::string& player, Type type, nlohmann::json mail, std::int64_t date);
// How many of that kind wait there.
int Count(const Tree& tree, const std::string& player, Type type);

}  // namespace Mailbox
