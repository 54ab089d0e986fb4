// Short cuts through the events of the week.

#include "events/EventBypass.h"
#include "events/WeeklyEvent.h"
#include "pilot/Sample.h"

static const Sample twoStages("two stages", [] {
  for (int won = 0; won < 2; ++won) WeeklyEvent::Instance().CompleteLevel(5);
});
static const Sample lastTicket("last ticket", [] {
  EventBypass& tickets = EventBypass::Instance();
  tickets.ReduceBypass(tickets.CurrentBypass() - 1, false);
});
