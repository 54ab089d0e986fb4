#include "shell/Feature.h"

#include "engine/Callback.h"

namespace {

std::vector<Feature::Moments>& All() {
  static std::vector<Feature::Moments> all;
  return all;
}

}  // namespace

Feature::Feature(const Moments& moments) { All().push_back(moments); }

void Feature::Tell(void (*Moments::*moment)()) {
  for (const Moments& feature : All())
    if (const auto hear = feature.*moment) Guard(nullptr, "feature", hear);
}

std::vector<Routine<> (*)()> Feature::WinShows() {
  std::vector<Routine<> (*)()> shows;
  for (const Moments& feature : All())
    if (feature.showWin) shows.push_back(feature.showWin);
  return shows;
}
