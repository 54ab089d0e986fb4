/*
 * Shows a reward's picture and its amount, and writes that amount the same way for others through
 * AmountOf.
 */
#include "shell/widgets/RewardView.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/RegularData.h"
#include "shell/Core.h"

template struct Registered<RewardView>;

void RewardView::Describe(Fields& f) { f("icon", icon)("amount", amount)("isAmountOnPicture", isAmountOnPicture); }

void RewardView::Show(const RegularData& reward) {
  icon->sprite = Core::Instance()->PictureOf(reward.texture);
  amount->SetText(AmountOf(reward));
  constexpr float smaller = 0.76f;
  // Both conditions are needed for the smaller picture. The scale is set in either case, so a view
  // used again for another reward gets its full size back.
  const float scale = isAmountOnPicture && IsPeriod(reward.type) ? smaller : 1;
  icon->object->SetLocalScale({scale, scale});
}

void RewardView::Fill(SceneObject& row, const RegularData& reward) { row.GetBelow<RewardView>(true)->Show(reward); }

std::string RewardView::AmountOf(const RegularData& reward) {
  // Only these four types get an "x": an amount string of "2" becomes "x2" for lives and stays "2"
  // for the rest.
  const bool isInPieces = reward.type == RegularType::Amulet || reward.type == RegularType::FreeDecor ||
                          reward.type == RegularType::EventBypass || reward.type == RegularType::Lives;
  return (isInPieces ? "x" : "") + reward.amountString;
}
