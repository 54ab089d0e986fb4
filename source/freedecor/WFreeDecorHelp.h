#pragma once

#include "shell/windows/HelpPages.h"

// How the player's own room is furnished.
class WFreeDecorHelp final : public HelpPages {
 protected:
  bool& Seen() const override;
  const char* Report() const override { return "Complete FreeDecor Help"; }
};
