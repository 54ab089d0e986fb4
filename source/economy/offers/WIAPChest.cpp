/*
 * Sells the opening of the chest in a window, and ties the chest to the home: a button with its
 * gems, a pop-up, and hooks that ask for a chest on a visit and fill it on a won level. All of
 * them work on the shared IAPChest. Counting keeps the number being shown, so that the button's
 * label and the running tween agree.
 */
#include "economy/offers/WIAPChest.h"

#include <utility>

#include "economy/offers/IAPChest.h"
#include "economy/shop/IAPManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"
#include "shell/Feature.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WIAPChest>;

void WIAPChest::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("currentCollectedText", currentCollectedText)("buyText", buyText);
}

void WIAPChest::OnFirstFrame() {
  const IAPChest& chest = IAPChest::Instance();
  // The texts below need the chest's row.
  if (!chest.HasActiveOffer()) return CloseWindow();
  currentCollectedText->SetText(std::to_string(chest.CurrentOfferProgress()));
  SetText(*buyText, outside->translate("open", "Open") + "\n" +
                        Purchases().GetProductLocalizedPrice(chest.currentActiveOffer->Id));
}

void WIAPChest::OnButtonClick(std::string_view name) {
  // CanOpen also makes sure that there is a chest, so its row can be used below. With a target of
  // 150 a purchase is possible from 75 gems on.
  if (name != "buy" || isBlockClick || !IAPChest::Instance().CanOpen()) return;
  Purchases().BuyIAP(IAPChest::Instance().currentActiveOffer->Id, this,
                     {this, [](const ShopDataRow&) {
                        Windows().CloseActiveWindow(true, [] { IAPChest::Instance().ShowChestOpen(); });
                      }});
}

// --- At home

namespace {

IAPChest& Chest() { return IAPChest::Instance(); }

std::string GemText(int count) { return Utilities::GetIcon("gem") + " " + std::to_string(count); }

// Those that have come since the last visit are counted in.
struct Counting {
  int gems = 0;
  Tween tween;
};
RunState<Counting> counting;

void CountIn(SceneObject& button) {
  // Taking the flag clears it, so later refreshes don't count the same gems again.
  if (!std::exchange(Chest().ShouldShowTextAnim, false)) return;
  auto* label = button.FindBelow("Label")->GetBelow<Text>();
  const int gems = Chest().CurrentOfferProgress();
  const auto show = [label](float count) {
    counting->gems = static_cast<int>(count);
    label->SetText(GemText(counting->gems));
  };
  const auto before = static_cast<float>(gems - IAPChest::FILL_VALUE);
  // Sets the old number before the two-second delay; otherwise Label could give a stale one until
  // the tween moves.
  show(before);
  counting->tween =
      TweenValue(label, before, static_cast<float>(gems), 2, show).Delay(2).Ease(Ease::OutSine).RealTime();
}

HomeButton::Label Label() {
  // While the count runs its number wins, even over a full chest; the final state follows after
  // it.
  if (!counting->tween.Done()) return GemText(counting->gems);
  if (Chest().IsFull()) return {outside->translate("full", "Full"), HomeButton::Tone::Ready};
  return GemText(Chest().CurrentOfferProgress());
}

void Open() {
  Windows().ShowWindow("Decor/WIAPChest");
  WrapperClass::LogEvent("Click IAP Chest", {}, true);
}

const HomeButton treasureChestButton({.name = "Treasure Chest",
                                      .place = HomeButton::Left,
                                      .order = 40,
                                      .icon = "chest_icon",
                                      .isWanted = [] { return Chest().HasActiveOffer(); },
                                      .tap = &Open,
                                      .label = &Label,
                                      .refresh = &CountIn});
const Feature treasureChestFeature("treasure chest",
                                   {.onHomeVisit = [] { Chest().ActivateAvailableOfferForButtonID(); },
                                    .onLevelWon = [] { Chest().FillWithWin(); }});

// It comes up when there is news: a new chest, one that can be opened, and a full one.
void ShowChest() {
  static RunState<int> newsShown;
  // Leaving here keeps newsShown as it is, so the news waits for a later visit.
  if (!Chest().ShouldPopupWindow || !Chest().HasActiveOffer() || !HomePopUp::IsVisit(3, 1)) return;
  // For a target of 300, 140 gems give 1, 150 give 2 and 300 give 3. After a 2 or 3, the 1 of a
  // new chest is news again.
  const int news = 1 + Chest().CanOpen() + Chest().IsFull();
  if (std::exchange(*newsShown, news) != news) HomePopUp::Open("Decor/WIAPChest");
}
const HomePopUp treasureChestPopUp("treasure chest", &ShowChest);

}  // namespace
