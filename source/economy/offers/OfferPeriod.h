#pragma once

struct ShopDataRow;
struct SpecialOffer;

// Offers that run for a while, rest and come back, as long as their rows in the shop's table say. They
// count by the device's clock.
namespace OfferPeriod {

// Seconds; below 0 once it is over.
double TimeLeft(const SpecialOffer& offer, const ShopDataRow& row);
// Whether it runs now. One that has rested long enough starts anew by being asked.
bool RunsOrRestarts(SpecialOffer& offer, const ShopDataRow& row);

}  // namespace OfferPeriod
