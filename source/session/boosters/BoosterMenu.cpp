/*
 * Registers a StartLevel operation that sets boosterSelected on the current session, which must
 * exist when it is called.
 */
#include "session/boosters/BoosterMenu.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "session/SessionInfo.h"

static const Registered<BoosterMenu> registered;

void BoosterMenu::Describe(Fields& f) { f.Operation<&BoosterMenu::StartLevel>("StartLevel", this); }
void BoosterMenu::StartLevel() { SessionInfo::current->boosterSelected = true; }
