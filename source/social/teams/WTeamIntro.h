#pragma once

#include "shell/windows/WindowBase.h"

// Tells what teams are for: by itself once, then whenever somebody asks.
class WTeamIntro final : public WindowBase {
 public:
  void OnWindowClosed() override;
};
