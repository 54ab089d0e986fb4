/*
 * Shows the offer of one slot and sells it. Show lays out the rewards and ties the button to the
 * player's gems; UpdateView then redraws the button when they change and after a purchase. The
 * container keeps only the slot number and asks the manager for the offer each time, so it follows
 * whatever is saved there.
 */
#include "economy/offers/BoosterShopItemContainer.h"

#include "economy/boosters/ItemCounter.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PriceButton.h"
#include "economy/offers/BoosterShopData.h"
#include "economy/offers/BoosterShopManager.h"
#include "economy/shop/WShop.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/LayoutGroup.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WindowBase.h"
#include "shell/windows/WindowManager.h"

template struct Registered<BoosterShopItemContainer>;

void BoosterShopItemContainer::Describe(Fields& f) {
  f("boosterShopItemTemplate", boosterShopItemTemplate)("buyButton", buyButton);
  f.Operation<&BoosterShopItemContainer::Buy>("Buy", this);
}

void BoosterShopItemContainer::Show(int slot) {
  currentIndex = slot;
  const std::vector<RegularData> rewards = Utilities::ParseRegular(BoosterShop().Offer(slot).Items);
  // One thing alone is shown larger, many smaller.
  SceneObject* items = boosterShopItemTemplate->Parent();
  // One reward is drawn at 1.5, two to four at full size in two columns, and five or more at 0.66
  // in three columns: the seven of a mega pack take three rows.
  items->SetLocalScale(rewards.size() == 1 ? 1.5f : rewards.size() > 4 ? 0.66f : 1);
  items->Get<LayoutGroup>()->columns = rewards.size() > 4 ? 3 : 2;
  FillRows(*boosterShopItemTemplate, rewards, RewardView::Fill);
  Gems().OnValueUpdated.Add(this, &BoosterShopItemContainer::UpdateView);
  UpdateView();
}

void BoosterShopItemContainer::UpdateView() {
  const BoosterShopDataRow& offer = BoosterShop().Offer(currentIndex);
  const bool canBuy = BoosterShop().CanBuy(currentIndex);
  buyButton->object->GetBelow<Text>()->SetText(canBuy ? std::to_string(offer.Price) + " " + Utilities::GetIcon("gem")
                                                      : outside->translate("bought", "Bought"));
  // Too few gems change only the look of the button. It can still be pressed, because Buy then
  // leads to the gem packs; only a sold offer turns it off.
  PriceButton::SetAffordable(*buyButton, canBuy && Gems().HasAmount(offer.Price));
  buyButton->SetInteractable(canBuy);
}

void BoosterShopItemContainer::Buy() {
  const BoosterShopDataRow& offer = BoosterShop().Offer(currentIndex);
  // The time is checked too, since the old cards can still be on screen when their offers run out.
  if (!BoosterShop().CanBuy(currentIndex) || BoosterShop().TimeLeft() <= 0) return;
  if (!Gems().HasAmount(offer.Price)) {
    // Nothing is sold on this path: the current window is closed and the shop opens at the gems.
    if (SceneObject* window = Windows().CurrentActiveWindow()) window->Get<WindowBase>()->OnButtonClick("close");
    return WShop::OpenAt(ShopCategories::GemsPack);
  }
  // Held to the end of Buy, so the mark, the payment and the rewards all fall within it.
  const SaveManager::Together together;
  // Marked as sold before the gems go, so a redraw caused by the payment already finds the slot
  // bought.
  BoosterShop().BoughtOffer(currentIndex);
  Gems().TrySubtract(offer.Price, GemSpending::BoosterShop, true, "trade");
  Utilities::AddRegular(Utilities::ParseRegular(offer.Items), true, {}, {.actionType = "trade"});
  ItemCounter::RefreshAll();
  WrapperClass::LogEvent("shop_" + std::string(offer.Id));
  UpdateView();
}
