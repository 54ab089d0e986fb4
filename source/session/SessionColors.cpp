/*
 * Draws one of the real colors in the color mask at random.
 */
#include "foundation/kit/Collections.h"
#include "session/SessionInfo.h"

ItemColor SessionInfo::RandomColor() const {
  std::vector<ItemColor> colors;
  for (const auto& [design, real] : colorMask) colors.push_back(real);
  return Utils::GetRandom(colors);
}
