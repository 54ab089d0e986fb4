/*
 * Hashes the question's bytes, then stirs in both numbers one after the other, so their order
 * matters.
 */
#include "cloud/simulated/Chance.h"

namespace {

// Spreads each bit over all others.
std::uint64_t Mix(std::uint64_t value) {
  value = (value ^ (value >> 30)) * 0xBF58'476D'1CE4'E5B9;
  value = (value ^ (value >> 27)) * 0x94D0'49BB'1331'11EB;
  return value ^ (value >> 31);
}

}  // namespace

double Chance(std::string_view question, std::int64_t about, std::int64_t further) {
  std::uint64_t mixed = 0xCBF2'9CE4'8422'2325;
  // Whether char has a sign differs between machines; the cast makes letters beyond ASCII count
  // alike.
  for (const char letter : question) mixed = (mixed ^ static_cast<unsigned char>(letter)) * 0x0000'0100'0000'01B3;
  for (const std::int64_t number : {about, further})
    mixed = Mix(mixed + 0x9E37'79B9'7F4A'7C15 + static_cast<std::uint64_t>(number));
  // 53 bits fit a double exactly, so the largest result is 1 - 2^-53, never 1.
  return static_cast<double>(mixed >> 11) * 0x1p-53;
}
