#pragma once

#include "shell/windows/WindowBase.h"

class Text;

// Tells how many levels are still to be won until the star box opens.
class WStarBoxInfo final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

 private:
  Ref<Text> description;
  Ref<SceneObject> seasonReward;
};
