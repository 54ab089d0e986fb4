#pragma once

#include "engine/Component.h"
#include "events/daily/LoginBonus.h"
#include "foundation/RegularData.h"

class Text;

// The page of the login bonus: the gifts of some days, the one that is due today and, for a film, some gems.
class WLoginBonus final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show();
  bool CanClaim() const;

  void OnClaimBonus();
  void OnClaimFreeGems();
  void AdsGranted();

  std::vector<Ref<SceneObject>> itemImageList;  // one for each gift; the last one is big
  Ref<Text> totalLoginDaysText;
  Ref<SceneObject> light;  // behind the gift that is due
  Ref<SceneObject> claimBtn;
  Ref<Text> tomorrow;  // in its place once all is claimed
  Ref<SceneObject> adsButton;

 private:
  void ShowGift(SceneObject& slot, const LoginBonus::Gift& gift);
  Routine<> ShowGems(std::vector<RegularData> gems);
  LoginBonus::Gift due;
};
