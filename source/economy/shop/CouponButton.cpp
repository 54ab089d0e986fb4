// Leads from home to the coupons of the running season.

#include <utility>

#include "economy/shop/WShop.h"
#include "engine/RunState.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/SaveManager.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButton.h"
#include "vaza/rooms/RoomUtilities.h"

namespace {

bool IsSeasonOpen() {
  const SeasonalManager& season = Season();
  return season.isAnySeasonAvailable() && season.hasUnlocked();
}

// It is asked each second, so it sees the season end, too: the season's furniture is paid with its coupons.
bool FollowSeason() {
  static RunState<bool> wasOpen;
  const PlayerData& player = SaveManager::playerData();
  const bool isOpen = IsSeasonOpen();
  if (std::exchange(*wasOpen, isOpen) && !isOpen &&
      Utilities::GetCurrentSeasonalRoomIdx() == player.publicData.currentRoom)
    DecorSceneController::Find()->decorShopManager->HideDecorBubbleAndLine(true);
  return isOpen && !(player.privateData.isFreeDecorRoom && player.publicData.currentRoomFreeDecor > 0);
}

const HomeButton couponsButton({.name = "Coupons",
                                .place = HomeButton::Right,
                                .order = 20,
                                .icon = "seasonal_coupon",
                                .isWanted = &FollowSeason,
                                .tap = [] { WShop::OpenAt(ShopCategories::Seasonal); },
                                .label = [] { return HomeButton::TimeLeft(Season().TimeLeft()); }});

}  // namespace
