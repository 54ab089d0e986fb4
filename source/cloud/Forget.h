#pragma once

#include <cstdint>
#include <string>

#include "cloud/Work.h"

// What has ended goes: a race, a contest, a month. Players may have filled it, so some goes at a time.
namespace Forget {

// All below that node of the tree, from that time on.
void At(const Work& work, const std::string& node, std::int64_t time);
// What is found old may be so only by a clock that is ahead: it goes a week after it was first found.
void Old(const Work& work, const std::string& node);
std::int64_t InAWeek(const Work& work);

}  // namespace Forget
