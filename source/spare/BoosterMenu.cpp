/*
 * Marks the current session as having its boosters chosen, through an operation that the scene
 * calls by name.
 */
#include "spare/BoosterMenu.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<BoosterMenu>;

void BoosterMenu::Describe(Fields& f) { f.Operation<&BoosterMenu::StartLevel>("StartLevel", this); }
void BoosterMenu::StartLevel() { SessionInfo::current->boosterSelected = true; }
