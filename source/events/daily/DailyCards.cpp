#include "events/daily/DailyCards.h"

#include "backend/config/ABTestManager.h"
#include "engine/Random.h"
#include "shell/Constants.h"

namespace {

constexpr std::size_t headStarts = 3, tools = 4;  // the first rows, and those behind them

// The first at which the sum of chances reaches a number from 1 to their total.
std::size_t Pick(const std::vector<int>& chances) {
  int total = 0;
  for (const int chance : chances) total += chance;
  int left = Random::Range(1, total + 1);
  std::size_t picked = 0;
  while ((left -= chances[picked]) > 0) ++picked;
  return picked;
}

}  // namespace

DailyCards::DailyCards()
    : rows{{{"1 double_drill"}, {100}, 12},
           {{"1 double_bomb"}, {100}, 12},
           {{"1 double_battery"}, {100}, 12},
           {{"1 hammer"}, {100}, 12},
           {{"1 saw"}, {100}, 12},
           {{"1 scraper"}, {100}, 12},
           {{"1 shuffle"}, {100}, 12},
           {{"50 money", "2 gem"}, {65, 35}, 16}} {
  if (ABTests().GetValue(Constants::AB_DAILY_BONUS, 0) == 1) PreferHeadStarts();
}

// Tools keep the smaller half of their chance; head starts share the rest, the first ones what is left over.
void DailyCards::PreferHeadStarts() {
  int freed = 0;
  for (std::size_t i = headStarts; i < headStarts + tools; ++i) {
    const int kept = rows[i].chance / 2;
    freed += rows[i].chance - kept;
    rows[i].chance = kept;
  }
  constexpr int count = headStarts;
  for (int i = 0; i < count; ++i) rows[static_cast<std::size_t>(i)].chance += freed / count + (i < freed % count);
}

std::string DailyCards::Draw() {
  std::vector<int> chances;
  for (const Row& row : rows) chances.push_back(row.chance);
  const std::size_t row = Pick(chances);
  return Take(row, Pick(rows[row].itemChances));
}

std::string DailyCards::DrawLost() {
  const auto row = static_cast<std::size_t>(Random::Range(0, static_cast<int>(rows.size())));
  return Take(row, static_cast<std::size_t>(Random::Range(0, static_cast<int>(rows[row].items.size()))));
}

std::string DailyCards::Take(std::size_t row, std::size_t item) {
  const std::string prize = rows[row].items[item];
  rows.erase(rows.begin() + static_cast<std::ptrdiff_t>(row));
  return prize;
}
