#pragma once

#include <initializer_list>
#include <utility>
#include <vector>

#include "board/Status.h"
#include "engine/Ref.h"
#include "engine/Routine.h"
#include "foundation/kit/Side.h"

class Fields;
class IChip;
class IEffect;
class Slot;

// The directions in which a bomb sends its rays, and how wide they are.
struct BlastLines {
  bool top = false, topRight = false, right = false, bottomRight = false;
  bool bottom = false, bottomLeft = false, left = false, topLeft = false;
  int offset = 0;  // cells on each side of a ray

  std::vector<Side> Sides() const;
  // Gives an effect with beams one for each ray; others stay as they are.
  void ShowRays(IEffect& effect) const;
  void Describe(Fields& f);
};

// The hits of one explosion: each cell once, and what covers several slots but counts as one, once.
class Blast {
 public:
  // Which floors take the hit, without a score, where they lie over what was hit before.
  enum class Floors { None, OnRay, All };
  explicit Blast(Floors floors = Floors::All) : floors(floors) {}

  // Statistics of what goes off. The bonus of a won level doesn't count.
  static void Count(std::initializer_list<std::pair<Status, int>> counts);
  static void CountBomb() { Count({{Status::generate_keys, 1}, {Status::destroy_power_up, 1}}); }

  void Hit(int2 cell) { Hit(cell, floors != Floors::None); }
  // Every active slot at this distance.
  void HitRing(int2 center, int distance);
  // One step of a ray, with the cells beside it.
  void HitAcross(int2 cell, Side direction, int offset);

 private:
  void Hit(int2 cell, bool hitsFloor);
  void Hit(Slot* slot, bool hitsFloor);

  Floors floors;
  std::vector<int2> cells;
  std::vector<Ref<IChip>> chips;
};

// Rays that run outwards, a cell each 0.06 seconds, until they leave the board's window. The first
// step is 1, or 0 to begin with the centre itself.
Routine<> RunRays(int2 center, BlastLines lines, int firstStep, float pushRadius, float pushForce, Blast blast);
