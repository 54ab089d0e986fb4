#pragma once

#include <string>
#include <string_view>
#include <vector>

class Fields;

enum class AchievementID {
  TrustedSeller,
  MasterTrader,
  GoldDigger,
  StuffSweeper,
  DecorCollector,
  MirvantaFan,
  CoinCollector,
};

// One achievement and its five steps.
struct AchievementsRow {
  std::string TextureName;  // its title, and that of its picture
  std::vector<int> Target;
  std::vector<std::string> Reward;  // as in "gem:3"
  std::string Description;          // with "{0}" for the goal

  void Describe(Fields& f);
};

// The table of them, in the order of their ids. Nothing counts towards them yet.
class Achievements {
 public:
  static const Achievements& Instance();
  Achievements();

  // None when there is no such row. Names are "row1" and so on.
  const AchievementsRow* GetRow(int index) const;
  const AchievementsRow* GetRow(std::string_view name) const;
  const std::vector<AchievementsRow>& Rows() const { return rows; }

 private:
  std::vector<AchievementsRow> rows;
};
