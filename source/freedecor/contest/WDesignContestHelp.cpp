#include "freedecor/contest/WDesignContestHelp.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"

static const Registered<WDesignContestHelp> registered;

bool& WDesignContestHelp::Seen() const { return SaveManager::playerData().privateData.hasSeenDesignContestHelp; }
