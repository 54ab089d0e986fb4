#pragma once

#include <vector>

#include "foundation/RegularData.h"
#include "shell/windows/WindowBase.h"

class PrizeBox;

// Opens the chest of the weekend trail that was just earned. It can't be put off: a chest that was passed is gone. One
// that was earned in a weekend's last minutes opens at home.
class WOpenEventBox final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

 private:
  Ref<PrizeBox> box;
  Ref<SceneObject> chest;
  std::vector<RegularData> rewardList;
};
