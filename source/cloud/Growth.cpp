#include "cloud/Growth.h"

#include "cloud/Refusal.h"

void Growth::Add(const std::string& address, std::int64_t bytes, std::int64_t bytesLeft, std::int64_t now) {
  constexpr std::int64_t part = 8, day = 24 * 3'600'000;
  if (now >= dayEnd || now < dayEnd - day) added.clear(), dayEnd = now + day;
  std::int64_t& all = added[address];
  if (bytes > 0 && all + bytes > bytesLeft / part) throw Refusal{503, "the cloud has no room for so much"};
  all += bytes;
}
