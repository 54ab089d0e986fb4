#pragma once

#include "shell/windows/WindowBase.h"

class Button;
class Image;
class Text;

// Shows how long the player has to wait for lives, and ways not to wait: friends, or gems for all at once.
class WMoreLives final : public WindowBase {
 public:
  static constexpr int REFILL_COST = 60;  // gems

  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Image> lifeIcon;
  Ref<Text> livesText;
  Ref<Text> unlimitedText;
  Ref<Text> descText;
  Ref<Button> refillButton;
  Ref<SceneObject> hearts;  // one for each life; the next one appears bit by bit

 private:
  void Show();
  void ShowHearts();
  void Refill();
};
