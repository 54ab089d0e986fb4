/*
 * Runs one bubble over a place in the room, from its appearance to the tap that opens the strip of
 * looks. Show must come first, because it stores the price that FollowBalance later holds against
 * the balance. Hide only starts the leaving clip; the owner watches IsMoving and switches the
 * object off afterwards.
 */
#include "vaza/decoration/DecorShopItemController.h"

#include <map>
#include <utility>

#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "foundation/DataTexts.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "vaza/decoration/DecorDataRow.h"
#include "vaza/decoration/DecorItemsController.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<DecorShopItemController>;

void DecorShopItemController::Describe(Fields& f) {
  f("icon", icon)("notif", notif)("arrow", arrow)("bubbleAnimation", bubbleAnimation);
  f.Operation<&DecorShopItemController::OnButtonClick>("OnButtonClick", this);
}

void DecorShopItemController::Show(const DecorDataRow& row) {
  category = row.CategoryIdx;
  price = FurnitureRules().GetDecorPrice(row);
  canBuy = DecorSceneController::Find()->CurrencyGetValue() >= price;
  object->SetActive(true);
  // The place on the canvas is worked out once per Show, which is why the manager shows its
  // bubbles again when the screen changes.
  object->SetPosition(Camera::OnCanvas(Utilities::ToVector2(row.IconPosition)));
  icon->sprite = DecorItemsController::GetDecorSprite(row.IconSprite());
  notif->SetActive(canBuy);
  PointAt(row.IconDirection);
  bubbleAnimation->Play(canBuy ? "CanBuyDecorShopBubble" : "ShowDecorShopBubble");
}

void DecorShopItemController::FollowBalance() {
  // exchange stores the new answer and returns the old one, so the clip plays only on the step
  // from too little to enough. At a price of 100, going from 80 to 120 plays it and from 120 to
  // 150 doesn't.
  const bool could = std::exchange(canBuy, DecorSceneController::Find()->CurrencyGetValue() >= price);
  notif->SetActive(canBuy);
  if (canBuy && !could && object->IsActiveInTree()) bubbleAnimation->Play("CanBuyDecorShopBubble");
}

void DecorShopItemController::PointAt(const std::string& direction) {
  struct Side {
    float rotation;
    Vector2 anchor, position;
  };
  // Each side holds the arrow's turn, the middle of the edge it sits on, and a shift of 10 or 11
  // units outwards.
  static const std::map<std::string, Side> sides{{"up", {180, {0.5f, 1}, {0, 10}}},
                                                 {"down", {0, {0.5f, 0}, {0, -10}}},
                                                 {"left", {-90, {0, 0.5f}, {-11, 0}}},
                                                 {"right", {90, {1, 0.5f}, {11, 0}}}};
  const auto side = sides.find(Utilities::ToLower(direction));
  arrow->SetActive(side != sides.end());
  // An unknown or empty direction costs the bubble only its arrow; the rest still shows.
  if (side == sides.end()) return Log::Warning("[DecorShopItemController] There is no direction " + direction);
  arrow->SetLocalRotation(side->second.rotation);
  // Both anchors on one point keep the arrow at its own size instead of stretching it with the
  // bubble.
  arrow->Rect()->anchorMin = arrow->Rect()->anchorMax = side->second.anchor;
  arrow->Rect()->anchoredPosition = side->second.position;
}

void DecorShopItemController::Hide() { bubbleAnimation->Play("HideDecorShopBubble"); }
bool DecorShopItemController::IsMoving() const { return bubbleAnimation->IsPlaying(); }

void DecorShopItemController::OnButtonClick() {
  // Taps are dropped while a scene loads.
  if (!Core::Instance()->isLoadingScene) object->GetAbove<DecorShopManager>()->OnDecorShopItemClick(category);
}
