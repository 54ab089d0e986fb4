#pragma once

#include <string_view>

#include "shell/windows/WindowBase.h"

// Asks a player whose account is known on this device to sign in again, rather than to begin anew.
class WAccountWarning final : public WindowBase {
 public:
  // Nobody is signed in, though somebody is logged in to the social network.
  static bool IsDue();
  void OnFirstFrame() override;
  void OnWindowClosed() override;
  void OnButtonClick(std::string_view name) override;
};
