#pragma once

#include "engine/Component.h"

class Image;
class ClipPlayer;
struct DecorDataRow;

// The bubble over a piece of furniture that can be bought. Its arrow points at the place of the piece,
// a plus tells that the player can afford it now.
class DecorShopItemController final : public Component {
 public:
  void Describe(Fields& f) override;

  void Show(const DecorDataRow& row);
  // The player may get or spend money while it shows.
  void FollowBalance();
  void Hide();
  bool IsMoving() const;
  void OnButtonClick();

  int category = 0;
  bool canBuy = false;

  Ref<Image> icon;
  Ref<SceneObject> notif;
  Ref<SceneObject> arrow;
  Ref<ClipPlayer> bubbleAnimation;

 private:
  void PointAt(const std::string& direction);
  double price = 0;
};
