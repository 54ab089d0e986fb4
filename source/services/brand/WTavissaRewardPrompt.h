#pragma once

#include "shell/windows/WindowBase.h"

class Image;

// A gift for a look at a brand's page. The page opens outside the game, and the gift comes right away.
class WTavissaRewardPrompt final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Image> rewardIcon;
  Ref<Text> rewardText;
};
