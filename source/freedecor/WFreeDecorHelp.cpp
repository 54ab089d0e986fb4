#include "freedecor/WFreeDecorHelp.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"

static const Registered<WFreeDecorHelp> registered;

bool& WFreeDecorHelp::Seen() const { return SaveManager::playerData().privateData.hasSeenFreeDecorTutorial; }
