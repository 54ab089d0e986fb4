/*
 * Shows a player's medal from last month's list and explains it on a tap. Show stores the place
 * that Explain later reads, so it has to run first.
 */
#include "social/leaderboard/MonthMedal.h"

#include <array>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "social/leaderboard/Leaderboards.h"

template struct Registered<MonthMedal>;

void MonthMedal::Describe(Fields& f) {
  f("image", image);
  f.Operation<&MonthMedal::Explain>("Explain", this);
}

int MonthMedal::Show(const std::string& player) {
  // TitleOf counts from 0 and gives -1 for none, so 1 is added: the second player has place 2 and
  // "title_badge_2", and others get 0.
  place = Leaderboards::TitleOf(player) + 1;
  object->SetActive(place > 0);
  if (place > 0) image->sprite = Core::Instance()->PictureOf("title_badge_" + std::to_string(place));
  return place;
}

// Needs a place from 1 to 3, as at() throws for 0. Show hides the object in that case.
void MonthMedal::Explain() const {
  constexpr std::array texts{"Gold medal for ranking #1 last month", "Silver medal for ranking #2 last month",
                             "Bronze medal for ranking #3 last month"};
  const std::string text = outside->translate("leaderboard_prev_rank_" + std::to_string(place),
                                              texts.at(static_cast<std::size_t>(place) - 1));
  Tooltips().ShowTooltip("", text, object->Position() + Vector2{0, 0.6f}, TooltipArrow::BOTTOM, 300, 0.5f, 6,
                         TooltipTheme::Black);
}
