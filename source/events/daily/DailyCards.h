#pragma once

#include <string>
#include <vector>

// What the cards of the daily bonus hold. Each drawn row is gone for that day.
class DailyCards {
 public:
  DailyCards();

  // A prize as a reward text, the heavier the likelier.
  std::string Draw();
  // What a card held that nobody turned.
  std::string DrawLost();

 private:
  struct Row {
    std::vector<std::string> items;
    std::vector<int> itemChances;  // per cent
    int chance;
  };
  std::string Take(std::size_t row, std::size_t item);
  // For players of a test: head starts come more often, tools less.
  void PreferHeadStarts();

  std::vector<Row> rows;
};
