#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

class BoosterShopController;
struct BoosterShopDataRow;

// The small shop beside the window before a level, from Friday to Sunday: three offers for gems, each
// sold once. New ones come every twelve hours; in a season some bring its coupons.
class BoosterShopManager final : public Component {
 public:
  static constexpr int OFFER_COUNT = 3;

  // Sees to it that there are offers, and a panel to show them, once the player is far enough.
  void Init();
  bool ShouldShow() const;
  bool EnoughLevel() const;

  // Slides in beside a window, at that place among its siblings, and out again.
  void TweenInBoosterShop(SceneObject* newParent, int index, Callback<> onComplete = {});
  void TweenOutBoosterShop(Callback<> onComplete = {});
  // It is out of sight.
  bool tweenedout = true;

  // --- The offers
  const BoosterShopDataRow& Offer(int slot) const;
  bool CanBuy(int slot) const;
  void BoughtOffer(int slot);
  // Seconds until there are others.
  double TimeLeft() const;
  void UpdateBoosterShopOfferData();

 private:
  bool NeedsNewOffers() const;
  void ReplaceEndedSeason();

  Ref<BoosterShopController> boosterShopController;
};

BoosterShopManager& BoosterShop();
