/*
 * Registers the component and ties its switch to the field "log".
 */
#include "services/ZelmorAnalytics.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<ZelmorAnalytics>;

void ZelmorAnalytics::Describe(Fields& f) { f("log", log); }
