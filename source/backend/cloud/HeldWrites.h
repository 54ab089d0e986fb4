#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Writes to the player's cloud record that the cloud hasn't confirmed yet. They lie in the player's
// record itself and are saved with it: whatever ends the game, the next run sends them.
//
// Every write is held before it's sent. A newer one replaces what is held at or below its path, and goes
// into an older one that is held above it, so no two of them overlap and their order doesn't matter.
namespace HeldWrites {

using Texts = std::map<std::string, std::string>;  // JSON by full path

// One held entry as it was at a moment.
struct Ticket {
  std::string path;
  std::uint64_t version;
};
using Tickets = std::vector<Ticket>;

// Which entries now hold these values.
Tickets Hold(const Texts& values);
// The values of the entries that are still as they were.
Texts Read(const Tickets& tickets);
// The cloud has them: those that are still as they were are held no longer.
void Release(const Tickets& tickets);

// A node as it will be once all that is held has arrived; `json` is what the cloud has now.
std::string Complete(const std::string& path, const std::string& json);

bool IsEmpty();
void Clear();
// Entries from before the sign-in get the user's id. Then all entries that belong to that user.
void GiveUser(const std::string& id);
Tickets All(const std::string& id);

}  // namespace HeldWrites
