#pragma once

#include <string>

class Fields;

// Praise for a large match: what it is called, what it says and how it sounds.
struct ScoreBonus {
  std::string name;
  std::string text;
  std::string clip;

  void Describe(Fields& f);
};
