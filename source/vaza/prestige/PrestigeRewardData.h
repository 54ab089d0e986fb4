#pragma once

#include <string>
#include <vector>

class Fields;

// One step of a room's prestige and what it gives.
struct PrestigeRewardDataRow {
  int No = 0;  // from 1 in each room
  int Room = 0;
  int Prestige = 0;  // points to reach
  std::vector<std::string> Reward;
  // For owning every variant of the room; that of its first row counts.
  std::vector<std::string> RewardAllDecorVariant;

  void Describe(Fields& f);
};

// The table of them, in order of room and step.
class PrestigeRewardData {
 public:
  static PrestigeRewardData& Instance();
  void Init();

  std::vector<PrestigeRewardDataRow> Rows;
};
