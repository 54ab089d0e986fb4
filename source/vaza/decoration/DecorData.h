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
  // By name, in any letter case; -1 when there is none.
  int CategoryIndexOf(int room, std::string_view category) const;
  int CategoryCount(int room) const;

  std::map<int, std::vector<DecorDataRow>> Data;
};
