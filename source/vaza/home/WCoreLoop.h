#pragma once

#include "shell/windows/WindowBase.h"

class ClipPlayer;
class Text;

// Shows where coins come from and what they buy, and leads back to the play button. After the last level they come from
// elsewhere, and nobody is sent into levels.
class WCoreLoop final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowOpen() override;
  void OnButtonClick(std::string_view name) override;

  // The choice of furniture closes, and the hint points at the button, unless levels bring nothing for this room.
  static void LeadToPlay();

 private:
  // Told to the end once, before it can be closed.
  bool IsAnimating() const;

  Ref<ClipPlayer> contentAnimation;
  Ref<Text> text;
  bool hasOpened = false;
};
