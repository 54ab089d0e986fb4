#pragma once

// The currencies, and the counters that show them.
enum class GlobalPanelType {
  Money, Gem, Prestige, Energy, Ticket, SocialEnergy, Storage, Influence, SeasonalCurrency, Point,
};
