/*
 * Keeps the chest's label at home in step with the one shared IAPChest. The object hides itself,
 * listens to the chest and to language changes, and then asks for the chest, so an announcement
 * made during that call finds its listener. Showing it leads to a plain refresh or, after a win,
 * to a count that ends in the same refresh.
 */
#include "economy/offers/IAPChestButton.h"

#include "economy/offers/IAPChest.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/language/LocalizationTable.h"
#include "shell/windows/WindowManager.h"

static const Registered<IAPChestButton> registered;

void IAPChestButton::Describe(Fields& f) {
  f("progressText", progressText)("chestIcon", chestIcon);
  f.Operation<&IAPChestButton::OnClick>("OnClick", this);
}

void IAPChestButton::OnFirstFrame() {
  object->SetActive(false);
  IAPChest& chest = IAPChest::Instance();
  chest.OnChestOfferActivated.Add(this, [this](const ShopDataRow&) { ShowChest(); });
  chest.OnChestOfferBought.Add(this, [this](const ShopDataRow&) {
    object->SetActive(false);
    IAPChest::Instance().ActivateAvailableOfferForButtonID();
  });
  LocalizationTable::Instance()->changed.Add(this, &IAPChestButton::UpdateView);
  chest.ActivateAvailableOfferForButtonID();
}

void IAPChestButton::ShowChest() {
  object->SetActive(true);
  IAPChest& chest = IAPChest::Instance();
  // Reading the flag also clears it, so the count plays once for the gems that came.
  if (!std::exchange(chest.ShouldShowTextAnim, false)) return UpdateView();
  const int gems = chest.CurrentOfferProgress();
  // With 40 gems now, the label stands at 30 for two seconds and then climbs to 40 in two more.
  ShowGems(gems - IAPChest::FILL_VALUE);
  TweenValue(this, static_cast<float>(gems - IAPChest::FILL_VALUE), static_cast<float>(gems), 2,
             [this](float count) { ShowGems(static_cast<int>(count)); })
      .Delay(2)
      .Ease(Ease::OutSine)
      .RealTime()
      .OnDone(this, [this] { UpdateView(); });
}

void IAPChestButton::ShowGems(int count) {
  progressText->SetText(Utilities::GetIcon("gem") + " " + std::to_string(count));
}

void IAPChestButton::UpdateView() {
  const IAPChest& chest = IAPChest::Instance();
  if (!chest.HasActiveOffer()) return;
  // A refresh can come while the icon wobbles, so the old loop ends first and its tilt is undone.
  wobble.Kill();
  chestIcon->SetLocalRotation(0);
  if (!chest.IsFull()) return ShowGems(chest.CurrentOfferProgress());
  progressText->SetText(outside->translate("full", "Full"));
  wobble = PunchRotation(chestIcon, 5, 0.8f, 5).Loop();
}

void IAPChestButton::OnClick() {
  Core::Instance()->windowManager->ShowWindow("Decor/WIAPChest");
  WrapperClass::LogEvent("Click IAP Chest", {}, true);
}
