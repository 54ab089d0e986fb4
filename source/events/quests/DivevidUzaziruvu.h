#pragma once

#include "events/quests/QuestWidget.h"

// The cookie jar: a cookie for each won level in a row. Full, it shines.
class DivevidUzaziruvu final : public QuestWidget {
 public:
  void Describe(Fields& f) override;
  Routine<> Move(bool isWon) override;

 protected:
  void ShowStep(int step) override;
  std::string Help() const override;
  std::string Deadline(const std::string& time) const override;

 private:
  Ref<Text> progressText;
  std::vector<Ref<SceneObject>> cookiesBlocks;  // by step
  Ref<SceneObject> shiny, lid, falling, seasonTooltip;
};
