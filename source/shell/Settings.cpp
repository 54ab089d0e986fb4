/*
 * Holds the run's one set of switches and asks Setup for "developer".
 */
#include "shell/Settings.h"

#include "engine/Setup.h"

RunState<Settings> Settings::settings;

bool Settings::isDebugBuild() { return Setup::IsOn("developer"); }
