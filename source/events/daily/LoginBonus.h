#pragma once

// The bonus for coming back day after day. It isn't given yet.
namespace LoginBonus {
inline bool IsDue() { return false; }
}
