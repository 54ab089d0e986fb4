#pragma once

#include <string>
#include <string_view>

#include "engine/SortingLayer.h"
#include "foundation/kit/ComponentAssistant.h"

class Button;
class ClipPlayer;
class Image;
class Text;

// The banner of the armed booster: it says what to tap. Meanwhile the booster's own button puts it back.
class BoosterUI final : public ComponentAssistant<BoosterUI> {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFrame() override;

  void SetMessage(std::string_view message);
  // Both last as long as their clip, also while the game's time stands still.
  Routine<> Show();
  Routine<> Hide();
  bool IsAnimating() const { return isAnimating; }

  void SetCancelBtn(Button* button);
  void ResetCancelBtn();
  // It is too late to put the booster back.
  void HideCancelSign() const;
  // Not during the lesson that has the player use it.
  void Cancel();

  Ref<Image> icon;
  Ref<Text> titleText;
  Ref<Text> text;

 private:
  Routine<> Play(std::string clip);

  Ref<ClipPlayer> anim;
  bool isAnimating = false;

  // --- The button that cancels, and how it was before
  Ref<Button> cancel;
  std::string cancelBtnPrevAction;
  Ref<Component> cancelBtnPrevTarget;
  SortingLayer cancelBtnPrevLayer{};
  bool hadCanvas = false;
};
