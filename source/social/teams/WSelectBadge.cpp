/*
 * Offers one row for each badge picture and hands the chosen badge's name to the callback that
 * came as the window's data.
 */
#include "social/teams/WSelectBadge.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Sprite.h"

template struct Registered<WSelectBadge>;

void WSelectBadge::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("badgeButton", badgeButton);
}

void WSelectBadge::InitWithData(const std::any& data) {
  const auto onSelected = std::any_cast<OnBadgeSelected>(data);
  std::vector<std::string> badges;
  // Counting ends at the first missing number: with badge_1 to badge_3 and badge_5 there are three
  // rows, so the numbers must have no gap.
  for (int i = 1; Sprite::Find("badge_" + std::to_string(i)); ++i) badges.push_back("badge_" + std::to_string(i));
  FillRows(*badgeButton->object, badges, [&](SceneObject& row, const std::string& badge) {
    row.name = badge;
    row.Get<Image>()->sprite = Sprite::Find(badge);
    // The row keeps its own copies of badge and callback, as both locals are gone by the time of a
    // tap.
    row.Get<Button>()->clicked.Add(this, [this, badge, onSelected] {
      CloseWindow();
      onSelected(badge);
    });
  });
}
