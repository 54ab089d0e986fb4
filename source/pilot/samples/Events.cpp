// Short cuts through the events of the week.

#include "events/leveloftheday/LevelOfTheDay.h"
#include "events/movescollector/MovesCollector.h"
#include "events/weekend/EventBypass.h"
#include "events/weekend/WeeklyEvent.h"
#include "pilot/Sample.h"

// Counts two wins by calling CompleteLevel twice, each time with 5.
static const Sample twoStages("two stages", [] {
  for (int won = 0; won < 2; ++won) WeeklyEvent::Instance().CompleteLevel(5);
});
// Takes away all tickets but one: of 5 it takes 4, and of a single one none.
static const Sample lastTicket("last ticket", [] {
  EventBypass& tickets = EventBypass::Instance();
  tickets.ReduceBypass(tickets.CurrentBypass() - 1, false);
});
static const Sample todaysLevel("win today's level", [] { LevelOfTheDay::Instance().CompleteLevel(); });
static const Sample moves("40 moves", [] { MovesCollector::Instance().AddMovesCount(40); });
// Adds the whole last target whatever the basket holds, so that even an empty one is given enough.
static const Sample fullBasket("full basket", [] {
  MovesCollector::Instance().AddMovesCount(MovesCollector::Instance().LastTarget());
});
