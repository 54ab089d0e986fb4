#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "board/levels/LevelSpendingType.h"
#include "engine/Ref.h"

class SceneObject;
class Slot;

// One run of placing boosters on the board: each takes the place of a plain chip, and no slot gets two.
class BoosterPlacement {
 public:
  // A kind of booster, by the names that tables and rewards give it.
  struct Kind {
    std::string_view name;           // "drill"
    std::string_view headStartName;  // "double_drill"
    LevelSpendingType headStart;
    LevelSpendingType bonus;
  };
  // In any case; none for other names.
  static const Kind* Find(std::string_view name);
  // The chip's template. A drill points either way.
  static std::string ChipOf(const Kind& kind);

  // Collects the plain chips.
  BoosterPlacement();
  // Takes one of them, or none when all are taken.
  Slot* TakeSlot();
  // Something begins to appear there.
  void Announce(const Slot& slot, std::string_view effect = "Effects/SpawnBoosters");
  static void Put(Slot& slot, const std::string& chip);

  bool HasEffects() const { return !effects.empty(); }
  void RemoveEffects() const;

 private:
  std::vector<Ref<Slot>> free;
  std::vector<Ref<SceneObject>> effects;
};
