// The end of a tournament: what the player has won.

#include <array>

#include "backend/cloud/BackendManager.h"
#include "engine/Button.h"
#include "engine/EnumNames.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "services/LocalNotificationManager.h"
#include "services/Screenshot.h"
#include "services/ShareApp.h"
#include "shell/AudioManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "social/tournaments/TournamentListItem.h"
#include "social/tournaments/TournamentManager.h"
#include "social/tournaments/TournamentPrizes.h"
#include "social/tournaments/TournamentProgressPoints.h"
#include "social/tournaments/WLeagueInfo.h"
#include "social/tournaments/WTournament.h"

namespace {

// A prize for the place or a due step is enough. It decides between "Claim" and "Close" on the
// button, and which message follows a claim without an answer.
bool HasPrize(const TournamentData& race) {
  return !TournamentPrizes::OfPlace(race, race.Rank()).empty() || TournamentPrizes::IsStepDue(race);
}

}  // namespace

// Fills the result page from the rank. The button then leads to Claim, whose answer comes back in
// OnClaimed.
void WTournament::ShowResult() {
  ShowPage(resultPage);
  Controller()->closableByPressingBack = false;  // the button settles it
  const int rank = tournament->Rank();
  const bool isMini = tournament->settings.IsMini();
  constexpr std::array cups{"gold_trophy", "silver_trophy", "bronze_trophy"};
  constexpr int lastCup = 3;
  confetti->SetActive(rank <= lastCup);
  rays->SetActive(rank <= lastCup);
  SceneObject* card = resultPage->FindBelow("Place Card");
  // Ranks count from 1, so rank 1 takes the gold cup at index 0 and rank 3 the bronze one at index
  // 2; rank 4 and below get wood. A rank of 0 would make at() throw.
  card->Find("Medal")->Get<Image>()->sprite =
      Sprite::Find(rank <= lastCup ? cups.at(static_cast<std::size_t>(rank) - 1) : "wood_trophy");
  SetText(*card->Find("Place")->Get<Text>(),
          Utilities::Replace(outside->translate("place_n", "Place {0}"), "{0}", std::to_string(rank)));

  const std::vector<std::string> won = TournamentPrizes::OfPlace(*tournament, rank);
  TournamentPrizes::Show(*resultPage->FindBelow("Won"), won);
  resultPage->FindBelow("Prize Card")->SetActive(!won.empty());
  if (!won.empty()) AudioManager::PlayEffect("win_prize");

  // Kept in the member, as OnClaimed needs the league from before the claim to show the move.
  league = TournamentPrizes::League();
  const TournamentLeague next = TournamentPrizes::LeagueAfter(league, rank);
  card = resultPage->FindBelow("League Card");
  // Mini tournaments don't show a league move: the card is hidden here, and OnClaimed leaves out
  // the league window.
  card->SetActive(!isMini);
  TournamentPrizes::ShowMove(*card->Find("Old")->Get<Image>(), *card->Find("Arrow")->Get<Image>(),
                             *card->Find("New")->Get<Image>(), league, next);
  const std::string name(EnumName(next));
  SetText(*card->Find("Name")->Get<Text>(), outside->translate(Utilities::ToLower(name) + "_league", name + " League"));

  ShowPlayers(*resultFirst, *resultRow);
  // The scrolling waits a frame in its routine, because the rows just filled don't have their
  // places yet.
  StartRoutine(ShowOwnPlace());
  SetText(*claimButton->object->GetBelow<Text>(),
          HasPrize(*tournament) ? outside->translate("claim", "Claim") : outside->translate("close", "Close"));
  if (tournament->settings.IsDesigner()) progressPoints->Show(tournament);
}

void WTournament::Claim() {
  // A second tap while a claim is under way does nothing. OnClaimed clears the flag, so after a
  // missing answer the player can try again.
  if (std::exchange(isClaiming, true)) return;
  ShowWaiting(*claimButton, true);
  TournamentPrizes::Claim(*tournament, {this, &WTournament::OnClaimed});
}

// The league is told of in a window of its own. A refused claim was settled on another device; one without an answer
// holds nobody, as the result comes up again.
void WTournament::OnClaimed(Failure failure) {
  isClaiming = false;
  ShowWaiting(*claimButton, false);
  // Not final means that no decision came. The window stays open with the button usable again, and
  // since ShowResult had blocked the back button, both ways of closing are opened here.
  if (failure && !failure.isFinal) {
    Controller()->closableByPressingBack = true;
    resultPage->FindBelow("CloseButton")->SetActive(true);
    // Without a prize at stake there is no need to reassure the player about one, so the plain
    // message is enough.
    if (!HasPrize(*tournament)) return void(Windows().ShowNoData());
    return void(Windows().ShowInfo(
        {.title = outside->translate("error", "Error"),
         .message = outside->translate("claim_later", "The server doesn't answer. Your prize isn't lost.")}));
  }
  // From here on the claim is settled, either granted or finally refused, so this tournament's
  // result needs no more notifications about the rank.
  Notifications().UnsubscribeTopic(Constants::PUSH_TOURNAMENT_RANK, true);
  // After a final refusal the local entry is removed here.
  if (failure) Tournaments().RemoveTournamentData(tournament->settings.id);
  CloseWindow();
  if (failure || tournament->settings.IsMini()) return;
  // League() is asked again after the claim, while the member still holds the league that the
  // result page started from.
  Windows().ShowWindow("Decor/WLeagueInfo")->Get<WLeagueInfo>()->Init(TournamentPrizes::League(), league);
}

// Four steps, each started by the answer to the one before: take the screenshot, get an invitation
// link, save the picture, share it with the link. The picture is taken first, so it shows the
// window as it was at the tap.
void WTournament::Share() {
  Core& core = *Core::Instance();
  core.screenshot->TakeScreenshot(
      {this, [this](std::string file) {
         // An empty name means there is no picture, and the sharing ends without a message.
         if (file.empty()) return;
         BackendManager::GenerateInvitationURI(
             {this, [file](std::string link) {
                // From here the steps hang on Core instead of this window, and their callbacks use
                // nothing of the window.
                Core::Instance()->screenshot->SaveScreenshot(
                    {Core::Instance(), [link](std::string path) {
                       Core::Instance()->object->GetOrAdd<ShareApp>()->ShareImage(
                           path, "Lorvane",
                           ShareApp::WithLink(
                               outside->translate("tournament_share_message", "Look how I did in the tournament!"),
                               link));
                     }});
              }});
       }});
}
