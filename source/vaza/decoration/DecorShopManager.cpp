/*
 * Leads the player from a bubble in the room to a strip of looks and back. A tap on a bubble
 * closes any open strip, slides the panels in, sends the bubbles away, fills the strip with cards
 * and tries one look on. Trying on changes only what the room shows, not the record, so closing
 * the strip can restore the look in use from there. Showing and hiding bubbles share one routine,
 * and each stops the other before it starts. Init must have run before bubbles can appear.
 */
#include "vaza/decoration/DecorShopManager.h"

#include <algorithm>

#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GlobalPanelController.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "foundation/ObjectUtilities.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/PanelController.h"
#include "vaza/decoration/DecorCollection.h"
#include "vaza/decoration/DecorController.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/decoration/DecorSelectionItemController.h"
#include "vaza/decoration/DecorShopItemController.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<DecorShopManager>;

namespace {

constexpr float bubbleGap = 0.05f;  // seconds from one to the next
constexpr float confirmSize = 174, confirmLargest = 200;

DecorSceneController& Home() { return *DecorSceneController::Find(); }

// In their order. Once a season is over, only what is owned already.
std::vector<DecorDataRow> LooksOf(int category) {
  // Variant 0 is left out, so the strip starts at the first look beyond the default one.
  std::vector<DecorDataRow> looks;
  for (const DecorDataRow& row : DecorData::Instance().Rows(CurrentRoom()))
    if (row.CategoryIdx == category && row.VariantIdx != 0 &&
        (FurnitureRules().IsRoomForSale() || FurnitureRules().IsOwned(CurrentRoom(), category, row.VariantIdx)))
      looks.push_back(row);
  // Later code relies on this order: the first look also gives the strip its position.
  std::stable_sort(looks.begin(), looks.end(),
                   [](const auto& a, const auto& b) { return a.VariantIdx < b.VariantIdx; });
  return looks;
}

}  // namespace

void DecorShopManager::Describe(Fields& f) {
  f("decorShopPanel", decorShopPanel)("backPanel", backPanel)("coinPanel", coinPanel)("couponPanel", couponPanel);
  f("decorShopItemTemplate", decorShopItemTemplate)("decorSelectItemTemplate", decorSelectItemTemplate);
  f("confirmButton", confirmButton);
  f.Operation<&DecorShopManager::OnButtonClick>("OnButtonClick", this);
}

void DecorShopManager::OnEnable() {
  // Bubbles hold canvas positions from when they were shown, so a changed screen needs them placed
  // anew.
  Screen::changed.Add(this, [this] {
    if (isBubbleShow) ShowDecorIconBubble();
  });
}

// No level would ever start while bubbles leave that nobody moves any more.
void DecorShopManager::OnDisable() {
  Screen::changed.Remove(this);
  showDecorRoutine.Stop();
  // HideBubbles was stopped above and can't clear its flag any more, so it is done here.
  isHidingBubble = isBubbleShow = false;
}

void DecorShopManager::Init() {
  isInitialized = true;
  // Listens to the currency of the room that is current now. The values passed along are not used,
  // as each bubble reads the balance itself.
  Currency().ValueChanged.Add(this, [this](double, double) {
    for (const auto& [category, bubble] : categoryDecorBubbleItemDict) bubble->FollowBalance();
  });
  // isInitialized is already set at this point; without it this call would return at once.
  if (object->IsActiveInTree()) ShowDecorIconBubble();
}

GlobalPanelBase& DecorShopManager::Currency() const {
  // CurrencyPanel makes the same choice, so that the balance and the panel showing it belong
  // together.
  if (ClientRoomData::Instance().isSeasonalRoom()) return Coupons();
  return Coins();
}
PanelController& DecorShopManager::CurrencyPanel() const {
  return ClientRoomData::Instance().isSeasonalRoom() ? *couponPanel : *coinPanel;
}

// --- Bubbles

void DecorShopManager::ShowDecorIconBubble() {
  if (!isInitialized || Home().isVisitFreeDecor || !FurnitureRules().IsRoomForSale()) return;
  // A hiding routine still under way would otherwise switch off the bubbles that are about to
  // appear. As it no longer reaches its end, its flag is cleared here too.
  showDecorRoutine.Stop();
  isHidingBubble = false;
  isBubbleShow = true;
  showDecorRoutine = StartRoutine(ShowBubbles());
}

Routine<> DecorShopManager::ShowBubbles() {
  const int room = CurrentRoom();
  for (int category = 0; category < FurnitureRules().GetTotalCategoryInRoom(room); ++category) {
    const DecorDataRow* row = DecorData::Instance().FirstForSale(room, category);
    // The category check stands last because it may write to the record, and there is no need for
    // that where nothing is for sale or something is owned.
    if (row && !FurnitureRules().IsOwned(room, category) && FurnitureRules().IsCategoryUnlocked(room, category)) {
      BubbleOf(category).Show(*row);
      co_await Seconds(bubbleGap);
    } else if (const auto old = categoryDecorBubbleItemDict.find(category); old != categoryDecorBubbleItemDict.end()) {
      // A bubble from an earlier round, for instance of a category bought since, goes without a
      // clip.
      old->second->object->SetActive(false);
    }
  }
  // What can be afforded lies above the rest.
  for (const auto& [category, bubble] : categoryDecorBubbleItemDict)
    if (bubble->canBuy) bubble->object->PutLast();
}

DecorShopItemController& DecorShopManager::BubbleOf(int category) {
  // The lookup adds an empty entry for a new category, which is filled at once. The loops over the
  // map rely on that, as they use each bubble untested.
  Ref<DecorShopItemController>& bubble = categoryDecorBubbleItemDict[category];
  if (!bubble) {
    bubble = CopyRow(*decorShopItemTemplate)->Get<DecorShopItemController>();
    // The category must have a row in the table; ShowBubbles asks only for those that do.
    bubble->object->name = DecorData::Instance().First(CurrentRoom(), category)->Category + " Marker";
  }
  return *bubble;
}

void DecorShopManager::HideDecorIconBubble(bool shouldHide) {
  // This happens even when shouldHide is false: bubbles already there then stay, and those still
  // to come don't appear.
  showDecorRoutine.Stop();
  if (!shouldHide || !IsActiveAndEnabled()) return;
  isHidingBubble = true;
  isBubbleShow = false;
  showDecorRoutine = StartRoutine(HideBubbles());
}

Routine<> DecorShopManager::HideBubbles() {
  Ref<DecorShopItemController> last;
  // An index is kept across the wait instead of an iterator, which might not outlive a change to
  // the map.
  for (std::size_t i = 0; i < categoryDecorBubbleItemDict.size(); ++i) {
    last = (categoryDecorBubbleItemDict.begin() + i)->second;
    if (!last->object->IsActive()) continue;
    last->Hide();
    co_await Seconds(bubbleGap);
  }
  // Only the last bubble visited is watched. Without any bubbles it is empty and the wait ends at
  // once.
  co_await While([last] { return last && last->IsMoving(); });
  for (const auto& [category, bubble] : categoryDecorBubbleItemDict) bubble->object->SetActive(false);
  // Lowered only after the last object is off, since no level starts while it is up.
  isHidingBubble = false;
}

void DecorShopManager::ShowDecorBubbleAndLine() {
  if (!FurnitureRules().IsRoomForSale()) return;
  ShowDecorIconBubble();
  Home().decorController->ShowAllGlowingDecorLines();
}

void DecorShopManager::HideDecorBubbleAndLine(bool shouldHideBubble) {
  // The parameter concerns the bubbles alone; the outlines go in either case.
  HideDecorIconBubble(shouldHideBubble);
  Home().decorController->HideAllGlowingDecorLines();
}

// --- The strip of looks

void DecorShopManager::OnDecorShopItemClick(int category) {
  if (Home().isUIAnimatingIn) return;
  const bool wasChoosing = decorShopPanel->IsActive();
  // The look being tried on is taken back before another piece tries its own.
  if (wasChoosing) CloseStrip();
  if (FurnitureRules().IsCategoryUnlocked(CurrentRoom(), category) && IsActiveAndEnabled())
    ShowDecorShopSelection(category, 1);
  // A locked category, or one with too little to choose from, leaves the strip closed, so its
  // state tells whether the call above worked.
  if (!decorShopPanel->IsActive()) {
    if (wasChoosing) HideDecorSelection(true, true);  // else the room would stand there alone
    return;
  }
  PanelController* collection = Home().decorCollectionPanel;
  // Going from one piece to the next must not slide in a panel that is already there or on its
  // way.
  if (Home().decorCollection->CanShow() && collection && !collection->IsIn() && !collection->IsTweening())
    collection->TweenIn();
}

void DecorShopManager::ShowDecorShopSelection(int category, int variant) {
  // Without anything to choose from there is nothing to show.
  if (!FurnitureRules().IsRoomForSale() && FurnitureRules().GetBoughtDecorCount(CurrentRoom(), category) < 2) return;
  Home().observing = false;
  // When the player moves on from another piece the back panel is still in, and nothing needs to
  // slide.
  if (!backPanel->IsIn()) SlideIn();
  HideDecorBubbleAndLine(true);
  // The cards must exist before SelectDecor can highlight one of them.
  ShowLooks(category);
  const int inUse = FurnitureRules().GetVariantInUse(category);
  // 0 and -1 stand for the default look or none, and neither has a card, so the look passed in is
  // tried instead, which is 1 after a tap.
  SelectDecor(category, inUse >= 1 ? inUse : variant);
  Dialogues().DialogueEvent("decor_shop_selection_showed");
}

void DecorShopManager::SlideIn() {
  Home().TweenOutAllPanel();
  backPanel->TweenIn();
  // With every category of a season's room bought, the coupon counter stays away.
  if (ClientRoomData::Instance().isSeasonalRoom() && FurnitureRules().IsAllDecorCategoryBought(CurrentRoom())) return;
  CurrencyPanel().TweenIn();
  // Binds the balance to the counter that has just slid in; PutAwayCounter undoes this.
  Currency().SetPanel(CurrencyPanel().object->GetBelow<GlobalPanelController>(true), true, true);
}

void DecorShopManager::ShowLooks(int category) {
  const std::vector<DecorDataRow> looks = LooksOf(category);
  // Emptied first, as the callback below appends one card per look.
  decorSelectItemList.clear();
  FillRows(*decorSelectItemTemplate, looks, [this](SceneObject& copy, const DecorDataRow& look) {
    copy.name = "Look " + std::to_string(look.VariantIdx);
    decorSelectItemList.push_back(copy.Get<DecorSelectionItemController>());
    decorSelectItemList.back()->UpdateView(look);
  });
  decorShopPanel->SetActive(true);
  // As wide as its looks and the tick.
  auto* row = decorSelectItemTemplate->GetAbove<LayoutGroup>();
  // The width is read just below, so the layout can't wait for its usual turn.
  row->LayOutNow();
  Rectangle& panel = *decorShopPanel->Rect();
  constexpr float edges = 112;
  // Looks 600 wide give 600 + 174 + 112 = 886. The height stays.
  panel.SetSize({row->object->Rect()->Size().x + confirmSize + edges, panel.Size().y});
  if (!looks.empty()) panel.anchoredPosition = Utilities::ToVector2(looks.front().ShopPanelPosition);
  Home().decorCollection->LookPast(*Home().decorController->categoryIdxSpriteRenderersMap.at(category));
}

void DecorShopManager::SelectDecor(int category, int variant) {
  // Noted even if no row is found below, so that CloseStrip knows which category to restore.
  selectedCategory = category;
  selectedVariant = variant;
  for (DecorSelectionItemController* item : decorSelectItemList) item->SetSelected(item->variant == variant);
  const DecorDataRow* row = DecorData::Instance().Find(CurrentRoom(), category, variant);
  if (!row) return;
  Home().decorController->ChangeDecor(category, variant, true);
  // An owned look is accepted whatever its price or lock. Any other must be both open and
  // affordable, and a balance equal to the price is enough.
  SetUpConfirm(FurnitureRules().IsOwned(CurrentRoom(), category, variant) ||
               (FurnitureRules().IsUnlocked(CurrentRoom(), category, variant) &&
                Home().CurrencyGetValue() >= FurnitureRules().GetDecorPrice(*row)));
}

// The tick breathes while it would do something good.
void DecorShopManager::SetUpConfirm(bool isAcceptable) {
  SceneObject* button = confirmButton->object;
  // A pulse left running would go on changing the size that is reset next.
  pulse.Kill();
  button->Rect()->SetSize({confirmSize, confirmSize});
  if (!isAcceptable) return Utilities::AddGrayScaleToAllChild(button);
  Utilities::RemoveGrayScaleToAllChild(button);
  pulse = TweenSize(button, {confirmLargest, confirmLargest}, 0.45f).Ease(Ease::InOutSine).Loop(true);
}

void DecorShopManager::TakeBack(int category) {
  DecorController& room = *Home().decorController;
  const int inUse = FurnitureRules().GetVariantInUse(category);
  // The look in use wins; with -1 or 0 in use and a default in the table, max gives look 0. With
  // neither, the place is left empty.
  if (inUse > 0 || FurnitureRules().IsDecorHasDefault(CurrentRoom(), category))
    room.ChangeDecor(category, std::max(inUse, 0), false);
  else
    room.HideDecor(category);
}

void DecorShopManager::CloseStrip() {
  pulse.Kill();
  // Must come before the selection is cleared. With nothing selected it is skipped, so closing
  // twice does no harm.
  if (selectedCategory != -1) TakeBack(selectedCategory);
  selectedCategory = selectedVariant = -1;
  decorShopPanel->SetActive(false);
}

// A window may just have brought its own.
void DecorShopManager::PutAwayCounter() {
  CurrencyPanel().TweenOut();
  const GlobalPanelController* bound = Currency().Panel();
  // A bound counter marked isAboveBlackBG keeps the balance; otherwise it returns to the home
  // screen's own counter.
  if (!bound || !bound->isAboveBlackBG) Currency().SetPanel(Home().coinsPanel, true, true);
}

void DecorShopManager::HideDecorSelection(bool shouldTweenInAllPanel, bool shouldShowDecorBubbleAndLine) {
  // Comes first, so that the room is back to what the player has before bubbles and panels return.
  CloseStrip();
  if (shouldShowDecorBubbleAndLine) ShowDecorBubbleAndLine();
  if (shouldTweenInAllPanel) {
    Home().TweenInAllPanel();
    backPanel->TweenOut();
    if (Home().decorCollection->CanShow() && Home().decorCollectionPanel) Home().decorCollectionPanel->TweenOut();
  }
  // Runs whatever the two flags say, as the strip's counter has no use once the strip is closed.
  PutAwayCounter();
}
