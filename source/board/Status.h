#pragma once

// What is counted in a level. Tournaments and daily tasks name these in their texts, and colours
// follow each other as in ItemColor.
enum class Status {
  generate_drill,
  generate_bomb,
  generate_battery,
  destroy_tile_red,
  destroy_tile_green,
  destroy_tile_blue,
  destroy_tile_yellow,
  destroy_tile_purple,
  destroy_tile_cyan,
  earn_points,
  destroy_tile_any,
  generate_keys,
  earn_moves,
  generate_power_up,
  use_moves,
  destroy_power_up,
  complete_level,
  use_boosters,
  open_starbox,
  combine_drill_drill,
  combine_bomb_bomb,
  combine_battery_battery,
  destroy_tile_random_1,
  destroy_tile_random_2,
  destroy_tile_random_3,  // slots of daily tasks
  spin_fortune_wheel,
};
