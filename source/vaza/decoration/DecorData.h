#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "vaza/decoration/DecorDataRow.h"

// The furniture of each room, in order of category and variant. A room has an entry once its table
// is there.
class DecorData {
 public:
  static DecorData& Instance();

  void Init();
  // --- Rows. Tables may come anew at any time: look them up when they are needed, keep none.
  // None for a room without its table.
  const std::vector<DecorDataRow>& Rows(int room) const;
  const DecorDataRow* Find(int room, int category, int variant) const;
  const DecorDataRow* First(int room, int category) const;
  // Its first look that has to be bought.
  const DecorDataRow* FirstForSale(int room, int category) const;

  // By name, in any letter case; -1 when there is none.
  int CategoryIndexOf(int room, std::string_view category) const;
  int CategoryCount(int room) const;

  std::map<int, std::vector<DecorDataRow>> Data;
};
