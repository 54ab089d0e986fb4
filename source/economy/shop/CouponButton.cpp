#include "economy/shop/CouponButton.h"

#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "events/SeasonalManager.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/rooms/RoomUtilities.h"

static const Registered<CouponButton> registered;

static bool IsSeasonOpen() {
  const SeasonalManager& season = *Core::Instance()->seasonalManager;
  return season.isAnySeasonAvailable() && season.hasUnlocked();
}

void CouponButton::OnCreate() {
  const PlayerData& player = SaveManager::playerData();
  const bool isDecorating = player.privateData.isFreeDecorRoom && player.publicData.currentRoomFreeDecor > 0;
  if (isDecorating || !IsSeasonOpen()) return Hide();
  ShowFor([] { return Core::Instance()->seasonalManager->TimeLeft(); });
}

void CouponButton::OnClick() { WShop::OpenAt(ShopCategories::Seasonal); }

// A season's furniture is paid with its coupons.
void CouponButton::OnEnded() {
  Hide();
  if (Utilities::GetCurrentSeasonalRoomIdx() == SaveManager::playerData().publicData.currentRoom)
    DecorSceneController::Find()->decorShopManager->HideDecorBubbleAndLine(true);
}
