#pragma once

#include "shell/windows/HelpPages.h"

// How a design contest goes, and what it gives.
class WDesignContestHelp final : public HelpPages {
 public:
  void OnFirstFrame() override;

 protected:
  bool& Seen() const override;
  const char* Report() const override { return "Complete Design Contest Help"; }
};
