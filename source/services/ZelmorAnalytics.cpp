#include "services/ZelmorAnalytics.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

static const Registered<ZelmorAnalytics> registered;

void ZelmorAnalytics::Describe(Fields& f) { f("log", log); }
