/*
 * Fills one card of the strip from a table row and hands a tap on it to the DecorShopManager
 * above. UpdateView has to come first, since it stores the category and variant that Select passes
 * on. The manager then compares that variant with the chosen one to set the highlight.
 */
#include "vaza/decoration/DecorSelectionItemController.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "vaza/decoration/DecorDataRow.h"
#include "vaza/decoration/DecorItemsController.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<DecorSelectionItemController>;

namespace {
constexpr Color red{1, 0.278f, 0.278f}, grey{0.3686f, 0.3686f, 0.3686f};
}  // namespace

void DecorSelectionItemController::Describe(Fields& f) {
  f("priceText", priceText)("decorImage", decorImage)("currencyImage", currencyImage)("decorHighlight", decorHighlight);
  f.Operation<&DecorSelectionItemController::Select>("Select", this);
}

void DecorSelectionItemController::UpdateView(const DecorDataRow& row) {
  category = row.CategoryIdx;
  variant = row.VariantIdx;
  const DecorManager& rules = FurnitureRules();
  const bool isOwned = rules.IsOwned(CurrentRoom(), category, variant);
  const int price = rules.GetDecorPrice(row);
  decorImage->sprite = DecorItemsController::GetDecorSprite(row.PieceSprite(0));
  // Of a whole wall only the middle can be made out.
  if (row.IsWallOrFloor()) decorImage->object->SetLocalScale(2.4f);
  currencyImage->object->SetActive(!isOwned);
  currencyImage->sprite =
      Core::Instance()->IconSprite(ClientRoomData::Instance().isSeasonalRoom() ? "seasonal_coupon" : "money");
  // Red only for a look that is not owned and costs more than the balance; with 500 in hand a
  // price of 500 stays grey.
  priceText->color = !isOwned && DecorSceneController::Find()->CurrencyGetValue() < price ? red : grey;
  if (!isOwned)
    priceText->SetText(Utilities::AddCommas(price));
  else if (rules.GetVariantInUse(category) == variant)
    priceText->SetText(outside->translate("in_use", "In use"));
  else
    priceText->SetText(outside->translate("bought", "Bought"));
}

void DecorSelectionItemController::SetSelected(bool isSelected) { decorHighlight->SetActive(isSelected); }
// The card must sit somewhere below a DecorShopManager, as the result of the search is used
// untested.
void DecorSelectionItemController::Select() { object->GetAbove<DecorShopManager>()->SelectDecor(category, variant); }

void DecorSelectionItemController::PlayInsufficientMoneyAnim() {
  SceneObject* price = priceText->object;
  // A call in the middle of an earlier shake must start from an upright text of full size, not
  // from wherever that shake had got to.
  Tweens::Kill(price);
  price->SetLocalRotation(0);
  price->SetLocalScale(1);
  priceText->color = red;
  // Red fades within a second to a grey slightly lighter than the usual one, and the text keeps it
  // until UpdateView colours it by the balance again.
  TweenColor(price, {0.42f, 0.42f, 0.42f}, 1);
  PunchRotation(price, 5, 1, 5);
  PunchScale(price, {0.07f, 0.07f}, 1, 0).Ease(Ease::InBack);
}
