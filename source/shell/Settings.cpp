#include "shell/Settings.h"

RunState<Settings> Settings::settings;
