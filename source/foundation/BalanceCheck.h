#pragma once

enum class GlobalPanelType;

// Notices balances that were changed past the game, as tools that write into its memory do: beside each stands a
// masked copy. The numbers of such a player would spoil the reports, so none are sent; the game goes on as ever.
namespace BalanceCheck {

// A balance changes from what the record has to a new value, and is saved next.
void Change(GlobalPanelType currency, double from, double to);
// Whether the live record was ever found changed.
bool IsFlagged();
// Another record is the live one, or the record was set anew: the next changes tell what is in it.
void Forget();

}  // namespace BalanceCheck
