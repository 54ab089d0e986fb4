#pragma once

#include "shell/windows/HelpPages.h"

// How a design contest goes.
class WDesignContestHelp final : public HelpPages {
 protected:
  bool& Seen() const override;
  const char* Report() const override { return "Complete Design Contest Help"; }
};
