#pragma once

#include <string>

class Fields;

// What a reward or a price can be made of. Reports to the analytics service name the members.
enum class RegularType {
  None,
  Money,
  Gem,
  Energy,
  MaxEnergy,
  Experience,
  SocialEnergy,
  MaxSocialEnergy,
  Ticket,
  Influence,
  Material,
  Item,
  ItemCollection,
  EventItem,
  Amulet,
  Chest,
  Storage,
  PetItem,
  Package,
  Blueprint,
  Decor,
  Lives,
  InfiniteLife,
  SeasonalCurrency,
  DailyReward,
  EventBypass,
  NoAds,
  FreeDecor,
  InfiniteDrill,
  InfiniteBomb,
  InfiniteBattery,
};

// True for what the player may use without end for a time; its amount is in minutes.
bool IsPeriod(RegularType type);

// One reward or price, as read from a text such as "50 money".
struct RegularData {
  RegularType type = RegularType::None;
  int amount = 0;              // minutes of what lasts, days of no_ads and daily rewards
  std::string amountString;    // as shown
  std::string name;            // as shown; rewards of one type and name are added up
  std::string texture;         // name of the icon
  int idx = 0;                 // of a booster: its AmuletID
  std::string additionalData;  // of a daily reward: what each day brings, as a reward text

  void UpdateAmount(int newAmount);
  void Describe(Fields& f);
};
