/*
 * Steps a test through what a player does to earn prizes. Play and Win put counts into a new game
 * session and, for a win, hand over to the tournaments; Join and HandInDesign send requests to the
 * cloud. Those answers come through callbacks, so Game::Frames runs afterwards to give them time.
 */
#include "Winner.h"

#include "GameFixture.h"
#include "SentPhoto.h"
#include "backend/cloud/BackendManager.h"
#include "backend/http/WebRequestManager.h"
#include "board/GameStatus.h"
#include "engine/RunState.h"
#include "engine/Vault.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/contest/VotingService.h"
#include "social/tournaments/TournamentManager.h"

void Winner::Play(const std::vector<std::pair<Status, int>>& counts) {
  GameStatus::Instance().NewGameSession();
  for (const auto& [status, count] : counts) GameStatus::Instance().Set(status, count);
}

void Winner::Win() {
  std::vector<std::pair<Status, int>> counts;
  // Goes through the enum by number, so a status declared after destroy_tile_any would get no
  // count.
  for (int status = 0; status <= static_cast<int>(Status::destroy_tile_any); ++status)
    counts.emplace_back(static_cast<Status>(status), 500);
  Play(counts);
  Tournaments().AddProgressIfConditionMet(false);
  Game::Frames(0.2f);
}

int Winner::Join(const std::string& race) {
  // Static, so the callback needs no capture and still has a place to write if it runs after Join
  // has returned. A result of 0 means that no answer came in the frames below.
  static RunState<int> answer;
  *answer = 0;
  WebRequestManager::JoinTournament(
      race, OnResponse<UserTournamentData>{
                [](std::optional<WebRequestError> error, auto) { *answer = error ? error->errorCode : 200; }});
  Game::Frames(0.3f);
  return *answer;
}

void Winner::HandInDesign() {
  // Pairs of category and variant: {1, 2} is saved with the id "1-2_0".
  constexpr int pieces[][2] = {{1, 2}, {1, 3},  {1, 6},  {1, 10}, {4, 1},  {4, 6},  {5, 2},  {6, 1},  {7, 2},
                               {8, 1}, {12, 1}, {12, 2}, {12, 5}, {13, 1}, {13, 7}, {14, 1}, {15, 2}, {15, 3}};
  for (const auto& [category, variant] : pieces)
    SaveManager::privateData().freeDecorSaveDatas.push_back(
        {.uniqueId = std::to_string(category) + "-" + std::to_string(variant) + "_0",
         .categoryIdx = category,
         .variantIdx = variant,
         .freeDecorRoom = 1,
         .hasPlaced = true});
  SaveManager::SaveGame();
  Game::Frames(0.1f);
  WebRequestManager::UploadSubmitVotingImage(
      Vault::ToBase64(SentPhoto()), BackendManager::TryGetBackendUserId(),
      VotingService::Instance()->Visible()->votingId,
      {VotingService::Instance(),
       [](std::optional<WebRequestError> error, auto) { CHECK_MESSAGE(!error, error->message); }});
  Game::Frames(1);
}
