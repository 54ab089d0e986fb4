/*
 * Runs the sliding panel of offers on a tick of one second. The tick writes the time left, moves
 * on to the next page, and starts Refresh once the offers have run out. Refresh slides the panel
 * out, has new offers drawn, fills the cards again and restarts the tick. Dragging and the
 * automatic paging both end in ScrollTo, so the content comes to rest on a whole page and the dots
 * follow it.
 */
#include "economy/offers/BoosterShopController.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "economy/offers/BoosterShopItemContainer.h"
#include "economy/offers/BoosterShopManager.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/CooldownManager.h"
#include "shell/windows/WindowManager.h"

template struct Registered<BoosterShopController>;

void BoosterShopController::Describe(Fields& f) {
  f("scrollRect", scrollRect)("offerTemplate", offerTemplate)("indicatorTemplate", indicatorTemplate);
  f("timeText", timeText);
}

void BoosterShopController::OnFirstFrame() {
  // A drag takes over from a running page tween, which would otherwise pull the content against
  // the finger. The count also starts again, so the next page comes three full ticks after the
  // drag.
  scrollRect->dragBegan.Add(this, [this] {
    isDragging = true;
    autoScrollCounter = 0;
    scrolling.Kill();
  });
  scrollRect->dragEnded.Add(this, [this] {
    isDragging = false;
    scrollRect->Stop();
    ScrollTo(CurrentPage());
  });
  Fill();
  ticking = Repeat(this, 0, 1, [this] { UpdateCooldown(); }).RealTime().Id("global");
}

void BoosterShopController::Fill() {
  std::vector<int> slots(BoosterShopManager::OFFER_COUNT);
  std::iota(slots.begin(), slots.end(), 0);
  FillRows(*offerTemplate, slots,
           [](SceneObject& card, int slot) { card.Get<BoosterShopItemContainer>()->Show(slot); });
  FillRows(*indicatorTemplate, slots, [](SceneObject&, int) {});
  // This only sets the dots. The content is moved by ScrollTo, or put back to the start by
  // TweenIn.
  ShowPage(0);
}

// --- Pages

int BoosterShopController::CurrentPage() const {
  const float width = offerTemplate->Rect()->Size().x;
  // The content moves left as pages advance, hence the minus. With cards 300 wide and the content
  // at -430, place is 1.43 and the page is 1; pulled past the start to 50, it rounds to 0.
  const float place = -scrollRect->content->Rect()->anchoredPosition.x / width;
  return std::clamp(static_cast<int>(std::round(place)), 0, BoosterShopManager::OFFER_COUNT - 1);
}

// Taps do nothing meanwhile: they would buy what just came under the finger.
void BoosterShopController::ScrollTo(int page) {
  const float width = offerTemplate->Rect()->Size().x;
  const Ref<CanvasGroup> offers = scrollRect->content->GetOrAdd<CanvasGroup>();
  offers->blocksTouches = false;
  scrolling = TweenAnchoredX(scrollRect->content, -width * static_cast<float>(page), 0.3f)
                  .RealTime()
                  .Id("global")
                  .OnDone(this, [offers] { offers->blocksTouches = true; });
  ShowPage(page);
}

void BoosterShopController::ShowPage(int page) {
  int dot = 0;
  // The template and the indicators about to be removed are passed over, so that dot counts just
  // the visible ones, from 0.
  for (const SceneObject* indicator : indicatorTemplate->Parent()->Children())
    if (indicator != indicatorTemplate && !indicator->IsDoomed())
      indicator->Get<Image>()->sprite = Sprite::Find(dot++ == page ? "circle_blue_bg" : "radio_button");
}

// --- Time

void BoosterShopController::UpdateCooldown() {
  const double left = BoosterShop().TimeLeft();
  // The tick is stopped before Refresh starts; otherwise each further second would start another
  // Refresh while the panel still slides out.
  if (left <= 0) {
    ticking.Kill();
    StartRoutine(Refresh());
    return;
  }
  constexpr int secondsForEach = 3;
  // The count stands still while the panel is out or held, because the increment comes last in the
  // condition. After page 2 the remainder leads back to page 0.
  if (isShowing && !isDragging && ++autoScrollCounter == secondsForEach) {
    autoScrollCounter = 0;
    ScrollTo((CurrentPage() + 1) % BoosterShopManager::OFFER_COUNT);
  }
  timeText->SetText(CooldownManager::GetCooldownTextFromTimeLeft(left));
}

// New offers come while nobody looks; then they show themselves beside the window, whatever the day.
Routine<> BoosterShopController::Refresh() {
  TweenOut({});
  // The cards change only after the slide has ended, so the player doesn't see them swapped.
  co_await While([this] { return !sliding.Done(); });
  BoosterShop().UpdateBoosterShopOfferData();
  Fill();
  ticking = Repeat(this, 0, 1, [this] { UpdateCooldown(); }).RealTime().Id("global");
  co_await RealSeconds(1);
  if (BoosterShop().EnoughLevel() && Windows().IsWindowCurrentlyActive("WHeadStartBooster")) TweenIn({});
}

// --- Sliding

Tween BoosterShopController::Slide(float to) {
  // Both directions share this one tween: a new slide replaces the old one, and Refresh waits on
  // the same member.
  sliding.Kill();
  return sliding = TweenAnchoredX(object, to, 0.15f).RealTime().Id("global");
}

void BoosterShopController::TweenIn(Callback<> onComplete) {
  autoScrollCounter = 0;
  isShowing = true;
  object->SetLocalScale(1);
  Fill();
  scrollRect->content->Rect()->anchoredPosition.x = 0;
  constexpr float margin = 24;
  // The flag drops as the slide in begins and rises again only when a slide out has finished, so
  // it is false during both movements.
  BoosterShop().tweenedout = false;
  Slide(margin).OnDone(this, [onComplete] { onComplete(); });
}

void BoosterShopController::TweenOut(Callback<> onComplete) {
  isShowing = false;
  Slide(-3 * object->Rect()->Size().x).OnDone(this, [onComplete] {
    BoosterShop().tweenedout = true;
    onComplete();
  });
}
