/*
 * Shows a tournament in states that are hard to meet by playing. Show takes the first one that is
 * going on and has data of its own, brings its settings to a plain state, lets the sample change
 * one of them and opens the window; without such a tournament nothing opens.
 */
#include "foundation/Outside.h"
#include "pilot/Sample.h"
#include "shell/windows/WindowManager.h"
#include "social/tournaments/TournamentManager.h"

namespace {

// The tournament that runs, with other settings.
void Show(void (*change)(TournamentSetting& settings)) {
  for (const auto& tournament : Tournaments().GetAllTournamentData()) {
    if (!tournament->IsTournamentOnGoing() || !tournament->myTournamentData) continue;
    TournamentSetting& settings = tournament->settings;
    // The change is made in the tournament's own settings and stays there. Without this reset
    // "paid" after "full" would still have a maxParticipant of 0.
    settings.closeDate = settings.endDate;
    settings.maxParticipant = -1;
    settings.tournamentRequirements.tournamentCostRequirements = {"0"};
    change(settings);
    return void(Windows().ShowWindow("Decor/WTournament", settings.id));
  }
}

const Sample closed("closed tournament", [] {
  Show([](TournamentSetting& settings) { settings.closeDate = outside->now().AddHours(-1); });
});
const Sample full("full tournament", [] { Show([](TournamentSetting& settings) { settings.maxParticipant = 0; }); });
const Sample paid("tournament for coins", [] {
  Show([](TournamentSetting& settings) {
    settings.tournamentRequirements.tournamentCostRequirements = {"90000 money"};
  });
});

}  // namespace
