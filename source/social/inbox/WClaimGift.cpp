/*
 * Shows a present that PayGift() has already paid, with a title of the game's own if it brings
 * none.
 */
#include "social/inbox/WClaimGift.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "shell/widgets/RewardView.h"

template struct Registered<WClaimGift>;

// Only these two are read from the cloud's answer. The rewards aren't among them, so PayGift() has
// to fill them in before the window opens.
void WClaimGiftData::Describe(Fields& f) { f("items", items)("description", description); }

void WClaimGift::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("gridItem", gridItem)("title", title)("description", description);
}

void WClaimGift::InitWithData(const std::any& data) {
  const auto& gift = std::any_cast<const WClaimGiftData&>(data);
  FillRows(*gridItem, gift.rewards, RewardView::Fill);
  SetText(*title, gift.title.empty() ? outside->translate("a_present", "A present for you") : gift.title);
  SetText(*description, gift.description);
}
