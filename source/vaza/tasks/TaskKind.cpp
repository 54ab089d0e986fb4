/*
 * Holds the table of daily tasks and turns one of them into the sentence that the player reads.
 * TaskManager draws from the table and looks up goals in it by status, and WTask finds the icon
 * and text of a running task there. Describe fills the translated text with the goal and with tile
 * icons.
 */
#include "vaza/tasks/TaskKind.h"

#include "board/GameStatus.h"
#include "engine/EnumNames.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "foundation/kit/Utils.h"

const std::vector<TaskKind>& TaskKind::All() {
  using enum Status;
  // The goals go by difficulty, 0 to 2: generate_bomb at difficulty 1 asks for 15.
  static const std::vector<TaskKind> kinds{
      {destroy_tile_any, {350, 800, 1300}, "random_tile", "daily_task_1", "Crush {0} tiles"},
      {generate_power_up, {15, 30, 60}, "power_up", "daily_task_2", "Create {0} power-ups"},
      {use_moves, {150, 300, 650}, "moves_icon", "daily_task_3", "Use {0} moves"},
      {destroy_power_up, {20, 45, 70}, "power_up", "daily_task_4", "Destroy {0} power-ups"},
      {complete_level, {15, 25, 35}, "star", "daily_task_5", "Beat {0} Levels"},
      {earn_moves, {50, 100, 150}, "moves_icon", "daily_task_6", "Collect a total of {0} remaining moves"},
      {generate_drill, {10, 30, 60}, "drill", "daily_task_7", "Create {0} Drills"},
      {generate_bomb, {8, 15, 30}, "bomb", "daily_task_8", "Create {0} Bombs"},
      {generate_battery, {5, 10, 20}, "battery", "daily_task_9", "Create {0} Batteries"},
      {use_boosters, {1, 3, 5}, "headstart_bundle", "daily_task_10", "Use {0} Headstart Boosters"},
      {open_starbox, {1, 3, 5}, "star_gift", "daily_task_11", "Open {0} Star box"},
      {destroy_tile_random_1, {100, 300, 600}, "random_tile", "daily_task_12", "Crush {0} {1} tiles"},
      {destroy_tile_random_2, {250, 800, 1500}, "random_tile", "daily_task_13", "Crush {0} {1} and {2} tiles"},
      {destroy_tile_random_3, {400, 1000, 2500}, "random_tile", "daily_task_14", "Crush {0} {1}, {2}, and {3} tiles"},
      {combine_drill_drill, {5, 12, 25}, "double_drill", "daily_task_15", "Combine two Drills {0} times"},
      {combine_bomb_bomb, {3, 7, 15}, "double_bomb", "daily_task_16", "Combine two Bombs {0} times"},
      {combine_battery_battery, {3, 7, 15}, "double_battery", "daily_task_17", "Combine two Batteries {0} times"},
      {spin_fortune_wheel, {2, 5, 10}, "fortune_wheel", "daily_task_18", "Spin Fortune Wheel {0} times"},
  };
  return kinds;
}

std::string TaskKind::Describe(int goal, const std::vector<int>& colors) const {
  // The goal is word {0}, so the colours begin at {1}. For destroy_tile_random_2 with a goal of
  // 800 there are three words: "800" and two icons. Colours may also be passed for a kind whose
  // text has no place for them, as WTask does.
  std::vector<std::string> words{std::to_string(goal)};
  for (const int color : colors)
    words.push_back(Utilities::GetIcon(
        Utilities::ToLower(EnumName(Utilities::GetItemColorFromStatus(static_cast<Status>(color)))) + "_tile"));
  return Utils::FormatText(outside->translate(textKey, text), words);
}
