/*
 * Gives every question to the later modules a first answer, so callers needn't check whether a
 * module has put its own there. Calling an empty std::function would throw.
 */
#include "foundation/Outside.h"

#include "engine/Clock.h"

RunState<Outside> outside;

// Until they are replaced, time is the device's, saving is allowed and rooms count as not found.
Outside::Outside()
    : now(Clock::UtcNow),
      isServerTimeKnown([] { return false; }),
      translate([](const std::string&, const std::string& fallback) { return fallback; }),
      showGain([](const std::string&, Vector2) {}),
      userId([] { return std::string(); }),
      canSave([] { return true; }),
      beforeSave([] {}),
      report([](const std::string&) {}),
      roomIndex([](const std::string&) { return -1; }),
      hasFurniture([](int) { return false; }),
      categoryIndex([](int, const std::string&) { return -1; }),
      boughtVariants([](int, int) { return 0; }),
      ownedCategories([](int) { return 0; }),
      seasonType([] { return 0; }),
      isAdReady([](int) { return false; }),
      boardMode([] { return std::string("Drop"); }) {}
