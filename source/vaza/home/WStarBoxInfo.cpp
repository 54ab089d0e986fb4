/*
 * Fills the window once, on its first frame, with the number of wins still missing, and shows the
 * season's reward only while a season is active.
 */
#include "vaza/home/WStarBoxInfo.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Outside.h"
#include "foundation/kit/Utils.h"
#include "vaza/home/LevelStar.h"

template struct Registered<WStarBoxInfo>;

void WStarBoxInfo::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("description", description)("seasonReward", seasonReward);
}

void WStarBoxInfo::OnFirstFrame() {
  const LevelStar& stars = LevelStar::Instance();
  const std::string text = outside->translate("starbox_info", "Levels to win until your star box opens: {0}");
  // With a target of 10 and a progress of 7, {0} becomes 3.
  SetText(*description, Utils::FormatText(text, {std::to_string(stars.BoxTarget() - stars.BoxProgress())}));
  seasonReward->SetActive(Season().isActive());
}
