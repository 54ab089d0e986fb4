/*
 * Keeps the tournament id it was opened with, so that closing it can open the tournament window
 * for the same id, provided the manager still returns data for it.
 */
#include "social/tournaments/WLeagueHelp.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"
#include "shell/windows/WindowManager.h"
#include "social/tournaments/TournamentManager.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WLeagueHelp>;

// Whoever has read it isn't led there again.
void WLeagueHelp::InitWithData(const std::any& id) {
  tournamentId = std::any_cast<std::string>(id);
  HomePopUp::NoLongerNew(SaveManager::privateData().firstTimeUnlockTournament);
}

void WLeagueHelp::OnWindowClosed() {
  if (Tournaments().GetTournamentData(tournamentId)) Windows().ShowWindow("Decor/WTournament", tournamentId);
}
