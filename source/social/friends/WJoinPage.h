#pragma once

#include "shell/windows/WindowBase.h"

// Invites to the game's page, and thanks with gems who comes back from there.
class WJoinPage final : public WindowBase {
 public:
  void OnButtonClick(std::string_view name) override;
  void OnFocus(bool focused) override;

 private:
  void Thank();
  bool hasGoneToPage = false;
  bool blockClick = false;
};
