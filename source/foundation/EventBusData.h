#pragma once

#include <string>
#include <vector>

#include "engine/Vector2.h"

class Fields;

// What the events of the bus carry; reports of what players do stand in CustomData.h.
namespace EventBusData {

struct CommitIdData {
  std::string commitIdStr;  // "Build-" and the first 6 characters

  void Describe(Fields& f);
};

// A daily reward was bought.
struct DailyRewardData {
  std::string shopProductID;
  std::string itemId;
  int max = 0;  // days
  std::string reward;

  void Describe(Fields& f);
};

// A level of the weekend event was won.
struct LevelCompleteData {
  int af_level = 0;
  int fail_count = 0;
  int level_set = 0;
  int move_left = 0;

  void Describe(Fields& f);
};

struct PointsManagerAddData {
  int amount = 0;
  bool useAnimation = false;
  Vector2 fromPosition;

  void Describe(Fields& f);
};

struct PointsManagerSubstractData {
  int amount = 0;
  bool useAnimation = false;

  void Describe(Fields& f);
};

struct FortuneWheelRewardData2 {
  std::vector<std::string> rewardsStr;

  void Describe(Fields& f);
};

}  // namespace EventBusData
