#include "social/tournaments/WLeagueHelp.h"

#include "engine/Classes.h"
#include "shell/windows/WindowManager.h"
#include "social/tournaments/TournamentManager.h"

template struct Registered<WLeagueHelp>;

void WLeagueHelp::InitWithData(const std::any& id) { tournamentId = std::any_cast<std::string>(id); }

void WLeagueHelp::OnWindowClosed() {
  if (Tournaments().GetTournamentData(tournamentId)) Windows().ShowWindow("Decor/WTournament", tournamentId);
}
