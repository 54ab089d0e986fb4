/*
 * Fills a scrolling strip with one icon for each category of the current room. Init must run
 * before CanShow can be true, and again for another room. LookPast moves and shortens the strip
 * beside a piece that would lie behind it, while OnFrame keeps the arrows in step with the
 * scrolling.
 */
#include "vaza/decoration/DecorCollection.h"

#include <algorithm>

#include "engine/Box.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/ScrollView.h"
#include "foundation/SaveManager.h"
#include "vaza/decoration/DecorCollectionItem.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorItemsController.h"
#include "vaza/decoration/DecorManager.h"

template struct Registered<DecorCollection>;

void DecorCollection::Describe(Fields& f) {
  f("strip", strip)("itemTemplate", itemTemplate)("scrollRect", scrollRect);
  f("leftArrowRT", leftArrowRT)("rightArrowRT", rightArrowRT);
}

void DecorCollection::Init() {
  const int room = CurrentRoom();
  std::vector<const DecorDataRow*> categories;
  for (int category = 0; category < DecorData::Instance().CategoryCount(room); ++category)
    if (const DecorDataRow* row = DecorData::Instance().First(room, category)) categories.push_back(row);
  // A room without furniture rows never counts as ready; below, a single missing icon is enough to
  // hold back the whole strip.
  initialized = !categories.empty();
  FillRows(*itemTemplate, categories, [this](SceneObject& item, const DecorDataRow* row) {
    const Sprite* icon = DecorItemsController::GetDecorSprite(row->IconSprite());
    if (!icon) Log::Warning("[DecorCollection] There is no picture " + row->IconSprite());
    initialized &= icon != nullptr;
    item.name = row->Category + " Item";
    item.Get<DecorCollectionItem>()->category = row->CategoryIdx;
    item.FindBelow("Icon")->Get<Image>()->sprite = icon;
  });
}

bool DecorCollection::CanShow() const {
  const PlayerData& player = SaveManager::playerData();
  return initialized && !player.privateData.isFreeDecorRoom &&
         FurnitureRules().IsAllDecorCategoryBought(player.publicData.currentRoom);
}

void DecorCollection::LookPast(const DecorItemsController& piece) {
  constexpr float height = 190, coins = 350, edge = 20;  // what it takes of the screen, and what stands beside it
  const Rectangle& panel = *object->Rect();
  const Vector2 middle = Screen::Size() / 2;
  const Box lamp = piece.OnScreen();
  float left = panel.anchoredPosition.x - panel.Size().x / 2, right = left + panel.Size().x;
  // Without an overlap, left and right stay the panel's own edges, so the strip returns to full
  // width and to offset 0 after an earlier move.
  if (lamp.Center().y > middle.y - height && lamp.min.x < right && lamp.max.x > left) {
    const float first = coins - middle.x, last = middle.x - edge;
    // The wider side wins. On a screen 2000 wide, first is -650 and last 980; a lamp from -100 to
    // 100 leaves 550 on the left and 880 on the right. A panel 1200 wide then gets a strip from
    // 100 to 980.
    const bool isRight = last - lamp.max.x > lamp.min.x - first;
    left = isRight ? lamp.max.x : std::max(first, lamp.min.x - panel.Size().x);
    right = isRight ? std::min(last, lamp.max.x + panel.Size().x) : lamp.min.x;
  }
  strip->Rect()->SetSize({right - left, panel.Size().y});
  // The edges are measured like the panel's position, but the strip is placed relative to the
  // panel, so that position is taken off.
  strip->Rect()->anchoredPosition.x = (left + right) / 2 - panel.anchoredPosition.x;
}

void DecorCollection::OnFrame() {
  const float position = scrollRect->NormalizedPosition().x;
  // Scrolling may stop just short of an end: at 0.005 the left arrow is already hidden.
  constexpr float nearly = 0.01f;
  leftArrowRT->SetActive(position > nearly);
  rightArrowRT->SetActive(position < 1 - nearly);
}
