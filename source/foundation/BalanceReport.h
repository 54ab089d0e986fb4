#pragma once

#include <string>
#include <string_view>

// What the analytics service is told when something that the player owns came or went. Without a
// signed-in player, or a text that says why, it isn't told.
struct BalanceReport {
  std::string currency;  // "Money", "Amulet_Hammer"
  double before = 0;     // the balance
  int level = 0;
  int earned = 0;
  double spent = 0;
  double price = 0;  // in real money

  // It was a gift: "ads_level_complete".
  void SendCollection(std::string_view type) const;
  // It was won, bought or spent: "buy_decor".
  void SendAction(std::string_view type) const;
};
