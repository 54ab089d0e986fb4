/*
 * Gives each kind of balance a distinct value to select by.
 */
#pragma once

enum class GlobalPanelType {
  Money, Gem, Prestige, Energy, Ticket, SocialEnergy, Storage, Influence, SeasonalCurrency, Point,
};
