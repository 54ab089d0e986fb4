#pragma once

#include <string>
#include <vector>

#include "engine/OrderedMap.h"
#include "engine/Ref.h"
#include "foundation/kit/int2.h"

class IChip;

// Which special chips the generators make besides the main one, and where: level files set a
// probability or a switch for each generator and kind. One table serves all generators.
class GeneratedChips {
 public:
  struct Kind {
    Ref<IChip> chip;  // the template
    bool hasProbability = false;
    bool hasCondition = false;
    OrderedMap<int2, float> probability;  // by the generator's cell, 0 to 1
    OrderedMap<int2, bool> condition;

    bool CanItBeGenerated(int2 position) const;
  };

  static constexpr const char* probabilityKey = "probability_{0}";
  static constexpr const char* conditionKey = "condition_{0}";

  // The table, made from the templates at its first use.
  static GeneratedChips& Get();

  // What refills the board, and the kinds that may come in its place, in the order of their turn.
  Ref<IChip> mainChip;
  std::vector<Kind> kinds;

  // The first kind whose turn it is there, or the main chip.
  IChip* Choose(int2 position) const;

 private:
  void Initialize();
  bool initialized = false;
};
