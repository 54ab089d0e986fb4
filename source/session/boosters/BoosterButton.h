#pragma once

#include "board/AmuletID.h"
#include "board/BoosterData.h"
#include "engine/Component.h"

class Button;
class IBooster;
class Image;
class Text;

// One booster beside the board: how many the player owns, or from which level on. A tap takes it up,
// offers more when none is left, or explains the lock.
class BoosterButton final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnEnable() override { Refresh(); }

  void SetTemplate(IBooster* booster);
  AmuletID GetItemID() const;
  void Refresh();
  void OnClick();
  // While a tap puts the booster back.
  void ShowAsCancel(bool on);

  Ref<Text> counter;
  Ref<Image> buttonImg;
  Ref<Image> icon;
  Ref<Image> lockIcon;
  Ref<Text> unlockLevel;
  Ref<Text> title;        // or none
  Ref<Text> description;  // or none
  Ref<SceneObject> cancelSign;

 private:
  bool CanUse() const;
  void ShowLocked();
  void ExplainLock() const;
  void Arm();
  void OfferMore() const;
  Routine<> SetCancelBtnCor();

  Ref<Button> button;
  Ref<IBooster> boosterTemplate;
  const BoosterDataRow* dataRow = nullptr;
  bool isLocked = false;
  int unlockAtLevel = 0;
};
