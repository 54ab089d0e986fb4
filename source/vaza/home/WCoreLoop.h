#pragma once

#include "shell/windows/WindowBase.h"

class ClipPlayer;

// Shows where coins come from and what they buy, and leads back to the play button.
class WCoreLoop final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnWindowOpen() override;
  void OnButtonClick(std::string_view name) override;

  // The choice of furniture closes, and the hint points at the button.
  static void LeadToPlay();

 private:
  // Told to the end once, before it can be closed.
  bool IsAnimating() const;

  Ref<ClipPlayer> contentAnimation;
  bool hasOpened = false;
};
