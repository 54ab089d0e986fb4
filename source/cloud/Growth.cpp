/*
 * Sums up bytes by address until the hour ends or the clock falls back before its start; what is
 * refused isn't added.
 */
#include "cloud/Growth.h"

#include "cloud/Refusal.h"

void Growth::Add(const std::string& address, std::int64_t bytes, std::int64_t bytesLeft, std::int64_t now) {
  constexpr std::int64_t part = 32, hour = 3'600'000;
  if (now >= hourEnd || now < hourEnd - hour) added.clear(), hourEnd = now + hour;
  std::int64_t& all = added[address];
  if (bytes > 0 && all + bytes > bytesLeft / part) throw Refusal{503, "the cloud has no room for so much"};
  all += bytes;
}
