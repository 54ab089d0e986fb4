/*
 * Reads and writes the gem balance straight in the player's record, dropping any fraction when it
 * is set.
 */
#include "economy/GemsManager.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"

static const Registered<GemsManager> registered;

double GemsManager::GetValue() const { return SaveManager::playerData().privateData.totalGems; }
void GemsManager::SetValue(double value) { SaveManager::playerData().privateData.totalGems = static_cast<int>(value); }
