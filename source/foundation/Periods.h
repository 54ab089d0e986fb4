#pragma once

struct PrivateData;
class DateTime;

// Periods of the player's record that run out by themselves: endless lives and boosters, deals.
namespace Periods {

// Begins the period with this end, or lets it last longer.
void Prolong(DateTime PrivateData::* end, double minutes);

// What began by a clock that was ahead and has been put right would hardly ever end: it begins now, and lasts
// as long as it was meant to. Should it turn out that the clock of now was wrong, it's put back. Offers that store only
// their start begin now, too. Waits are over, and events with the next day.
void PutRight();

}  // namespace Periods
