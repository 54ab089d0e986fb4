#pragma once

#include "shell/windows/WindowBase.h"

// Thumbs up or down for the level that is played. A thumb down opens a letter that tells us where the player is.
class WLevelFeedback final : public WindowBase {
 public:
  void OnButtonClick(std::string_view name) override;

 private:
  static void ReportFeedback();
};
