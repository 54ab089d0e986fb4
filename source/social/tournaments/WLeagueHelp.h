#pragma once

#include <string>

#include "shell/windows/WindowBase.h"

// What leagues are. Closed, it leads back to the tournament.
class WLeagueHelp final : public WindowBase {
 public:
  void InitWithData(const std::any& id) override;
  void OnWindowClosed() override;

 private:
  std::string tournamentId;
};
