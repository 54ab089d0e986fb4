#pragma once

#include "engine/Component.h"
#include "engine/Tween.h"

class Image;
class Text;

// Shows at home how full the chest is, and opens its window. New gems are counted in.
class IAPChestButton final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnClick();

  Ref<Text> progressText;
  Ref<SceneObject> chestIcon;  // wobbles when it is full

 private:
  void ShowChest();
  void UpdateView();
  void ShowGems(int count);
  Tween wobble;
};
