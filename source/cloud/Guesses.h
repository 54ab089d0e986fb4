#pragma once

#include <cstdint>
#include <string>

#include "cloud/Work.h"

// Whoever tries passwords waits longer after each failure. It's the sender who waits, never the account: nobody
// can shut out another player.
namespace Guesses {

// Throws a Refusal for who has to wait.
void Check(const Tree& tree, const std::string& sender, std::int64_t now);
void NoteFailure(const Work& work, const std::string& sender);

}  // namespace Guesses
