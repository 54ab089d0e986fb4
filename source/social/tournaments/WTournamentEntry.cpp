// How a player gets into a tournament.

#include "backend/http/WebRequestManager.h"
#include "engine/Button.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/Rewards.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/tournaments/TournamentManager.h"
#include "social/tournaments/WTournament.h"

bool WTournament::CanPay() const {
  for (const RegularData& price : tournament->settings.tournamentRequirements.CostData())
    if (Utilities::GetRegularOwned(price) < price.amount) return false;
  return true;
}

// Why the button is grey.
void WTournament::ExplainEntry() {
  if (isEnteringTournament) return;
  Tell(tournament->IsMaxParticipantExceeded()
           ? outside->translate("tournament_already_full", "This tournament is full.")
           : outside->translate("complete_tournament_requirement", "First do what the card asks for."));
}

void WTournament::EnterTournament() {
  if (isEnteringTournament || tournament->HasRoom()) return;
  if (!CanPay()) return void(Windows().ShowWindow("Decor/WShop"));
  isEnteringTournament = true;
  ShowWaiting(*enterButton, true);
  // The entry itself tells whether the player is in, also when the answer was lost. Who has closed the window meanwhile
  // needs it, too: without it the next levels wouldn't count.
  const auto onAnswer = [window = Ref(this), race = tournament.get()](
                            std::optional<WebRequestError> error,
                            std::optional<WebRequestResponse<UserTournamentData>>) {
    if (!window) return race->LoadMyProgressInThisTournament(false);
    const auto end = [window, text = error ? error->message : std::string()] { window->OnEntered(text); };
    race->LoadMyProgressInThisTournament(false, {window.Get(), end});
    window->patience = After(window, error ? 3.f : 10.f, end).RealTime();
  };
  WebRequestManager::JoinTournament(tournament->settings.id,
                                    OnResponse<UserTournamentData>{tournament.get(), onAnswer});
}

void WTournament::OnEntered(const std::string& error) {
  patience.Kill();
  if (!std::exchange(isEnteringTournament, false)) return;
  ShowWaiting(*enterButton, false);
  if (tournament->HasRoom()) return ChangeView();
  UpdateView();
  if (tournament->IsMaxParticipantExceeded())
    return Tell(outside->translate("tournament_already_full", "This tournament is full."));
  Windows().ShowInfo(
      {.title = outside->translate("fail_join_tournament", "You couldn't join"),
       .message = outside->translate("failed_retrieving_data", "The data couldn't be fetched.") + "\n" + error});
}

// The page shrinks away, and the ranking grows in its place.
void WTournament::ChangeView() {
  hasFetchedData = !tournament->ranking.empty();  // the room may still be on its way
  TweenScale(entryPage, 0, 0.25f).RealTime().OnDone(this, [this] {
    entryPage->SetLocalScale({1, 1});
    UpdateView();
    rankingPage->SetLocalScale({0, 0});
    TweenScale(rankingPage, PageScale(), 0.25f).Ease(Ease::OutBack).RealTime().OnDone(this, [this] {
      // Who has just joined is among the last: the bubble hides nobody's points below that row.
      if (const SceneObject* own = OwnRow())
        Tooltips().ShowTooltip(
            "", outside->translate("tournament_user_info", "Here you race. Each level you win brings points!"),
            own->Position() - Vector2{0, 0.3f}, TooltipArrow::TOP, 300, 0.5f, 4, TooltipTheme::Black);
    });
  });
}
