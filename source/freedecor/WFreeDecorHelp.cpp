/*
 * Registers the window's type and keeps its seen mark in the private save data.
 */
#include "freedecor/WFreeDecorHelp.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"

template struct Registered<WFreeDecorHelp>;

bool& WFreeDecorHelp::Seen() const { return SaveManager::privateData().hasSeenFreeDecorTutorial; }
