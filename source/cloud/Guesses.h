#pragma once

#include <cstdint>
#include <string>

#include "cloud/Work.h"

// Whoever tries passwords waits longer after each failure: up to an hour for the same account, and only moments for
// others, since a school is one address. It's the sender who waits, never the account: nobody can shut out another
// player.
namespace Guesses {

// Throws a Refusal for whoever has to wait.
void Check(const Tree& tree, const std::string& sender, const std::string& person, std::int64_t now);
void NoteFailure(const Work& work, const std::string& sender, const std::string& person);
// From now on that one needn't wait there for what others do.
void NoteSuccess(const Work& work, const std::string& sender, const std::string& person);

}  // namespace Guesses
