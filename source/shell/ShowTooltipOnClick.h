#pragma once

#include <string>

#include "engine/Component.h"
#include "shell/TooltipManager.h"

class Image;

// Explains the button that it sits on when that is tapped: with texts of its own, or by the name of the
// reward that an image shows. A touch elsewhere hides the tooltip again.
class ShowTooltipOnClick final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnDestroy() override;

  // Shows the reward; without it and without texts, the image on the object itself.
  Ref<Image> imageContainingTextureForTooltip;
  // Keys of texts in the player's language, or texts as they stand.
  std::string tooltipTitleText;
  std::string tooltipDescriptionText;
  bool isRawText = false;
  float tooltipOffsetY = 0.5f;
  TooltipArrow tooltipArrowPosition = TooltipArrow::AUTO;

 private:
  void OnClick();
  void Show(const std::string& title, const std::string& description);
  void Hide();
  bool isShown = false;
};
