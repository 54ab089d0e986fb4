#include "freedecor/contest/WDesignContestHelp.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"

template struct Registered<WDesignContestHelp>;

bool& WDesignContestHelp::Seen() const { return SaveManager::privateData().hasSeenDesignContestHelp; }
