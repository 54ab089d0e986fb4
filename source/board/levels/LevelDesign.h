#pragma once

#include <memory>
#include <string>
#include <vector>

#include "board/Current.h"
#include "board/levels/LevelExtensionInfo.h"
#include "board/levels/LevelParameter.h"
#include "board/levels/SlotSettings.h"
#include "foundation/kit/area.h"

class CompleteBonus;
class ILevelGoal;
class LevelRule;

// One goal of a level: its template and its settings.
struct LevelGoalInfo : LevelParameters {
  Ref<ILevelGoal> goal;  // none when the level file names an unknown one
};

// A level as its file describes it. A session plays a copy of its own.
struct LevelDesign {
  // The one that the next session plays.
  static inline Current<LevelDesign> selected;

  static constexpr int maxSize = 12;
  static constexpr int minSize = 4;
  static constexpr int maxDeepHeight = 50;

  int number = 0;
  std::string path;
  Ref<LevelRule> type;  // templates
  Ref<CompleteBonus> bonus;
  int movesCount = 30;
  int colorCount = 4;
  int firstStarScore = 100;
  int secondStarScore = 200;
  int thirdStarScore = 300;
  std::vector<LevelGoalInfo> goals;
  std::vector<SlotSettings> slots;
  std::vector<LevelExtensionInfo> extensions;

  // A deep level is higher than the window in which it is played.
  int2 fieldSize{5, 5};
  bool deep = false;
  int deepHeight = 12;
  int width() const { return fieldSize.x; }
  int height() const { return fieldSize.y; }
  // The window before it moves, and the whole field.
  area ActiveArea() const { return {{0, 0}, fieldSize}; }
  area Area() const { return {{0, 0}, {fieldSize.x, deep ? deepHeight : fieldSize.y}}; }

  LevelDesign Clone() const;
};
