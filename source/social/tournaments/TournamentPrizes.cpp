/*
 * Works out what a place or a number of points is worth, and pays it once. Claim pays the due
 * prizes for points one by one and then the result. Both kinds write a Result as JSON and hand it
 * to a Claims object, whose function reads it and gives the rewards. Amounts are reduced before
 * they are written, so what is paid doesn't depend on the league at that later moment. The saved
 * league and medals change only when a result is paid.
 */
#include "social/tournaments/TournamentPrizes.h"

#include <algorithm>

#include "backend/cloud/Claims.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Json.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "social/tournaments/TournamentManager.h"

namespace {

// --- What is noted of a claim

struct Result {
  std::string tournament;
  // Stays -1 in the claim of a prize for points, which has no place.
  int rank = -1;
  std::vector<std::string> rewards;
  int step = 0;  // of the prizes on the way
  // Writing and reading both go through these keys. A claim that was noted under another key would
  // lose that value when it is read.
  void Describe(Fields& f) { f("tournament", tournament)("rank", rank)("rewards", rewards)("step", step); }
};

void Give(const std::vector<std::string>& rewards, const Utilities::RewardTags& tags) {
  if (!rewards.empty()) Utilities::AddRegular(Utilities::ParseRegular(rewards), true, {}, tags);
}

void MoveLeague(int rank) {
  // Saved by name, which League looks up again.
  SaveManager::publicData().currentLeague = EnumName(TournamentPrizes::LeagueAfter(TournamentPrizes::League(), rank));
}

void CountMedal(int rank) {
  std::vector<int>& medals = *SaveManager::publicData().tournamentWinningCounts;
  // The saved list decides how many places count as medals. Place 2 raises index 1, and a rank of
  // -1 changes nothing.
  if (rank < 1 || rank > static_cast<int>(medals.size())) return;
  ++medals[static_cast<std::size_t>(rank) - 1];
}

const Claims resultClaims("tournament", [](const std::string& details, const std::string&) {
  Result result;
  // Details that can't be read pay nothing and change nothing.
  if (!Json::Read(details, result).empty()) return;
  // Only the id is noted in a claim, so a setting with nothing but the id has to answer this.
  const bool isMini = TournamentSetting{.id = result.tournament}.IsMini();
  CountMedal(result.rank);
  // The rewards were reduced by the old league when the claim was made, so moving first doesn't
  // change them.
  if (!isMini) MoveLeague(result.rank);
  Give(result.rewards, {.actionType = isMini ? "minitournament_reward" : "tournament_reward"});
  // They are paid. If this clock is ahead, the same race comes again once it's put right.
  auto& points = SaveManager::privateData().racePoints;
  // The slash at the end keeps "t1" from matching the points of "t10".
  if (points && points->row.starts_with("tournament/" + result.tournament + "/")) points.reset();
  WrapperClass::LogEvent(isMini ? "Claim Mini Tour Reward" : "Claim Tournament Reward", {}, true);
  // Comes last and drops only the dictionary's share. A window that holds its own share can still
  // show the tournament.
  Tournaments().RemoveTournamentData(result.tournament);
});

const Claims steps("tournament progress", [](const std::string& details, const std::string&) {
  Result step;
  if (!Json::Read(details, step).empty()) return;
  Give(step.rewards, {.freeCollectionType = "tournament_progress"});
  const auto tournament = Tournaments().GetTournamentData(step.tournament);
  // The rewards are given even when the tournament has gone or its entry wasn't read. CountStep
  // needs the entry, so it is checked here.
  if (tournament && tournament->myTournamentData) tournament->CountStep(step.step);
});

}  // namespace

// --- Leagues

TournamentLeague TournamentPrizes::League() {
  for (const auto& [number, name] : EnumMembers<TournamentLeague>())
    if (name == SaveManager::publicData().currentLeague) return static_cast<TournamentLeague>(number);
  // A saved name that is no league counts as the lowest one.
  return TournamentLeague::Wooden;
}

TournamentLeague TournamentPrizes::LeagueAfter(TournamentLeague league, int place) {
  constexpr int lastToRise = 15, lastToStay = 35;
  const int number = static_cast<int>(league);
  // Places up to 15 rise, 16 to 35 stay and from 36 on they fall. The highest league can't rise
  // nor the lowest fall. The steps need enum values that follow each other without gaps.
  if (place <= lastToRise && league != TournamentLeague::Sapphire) return static_cast<TournamentLeague>(number + 1);
  if (place > lastToStay && league != TournamentLeague::Wooden) return static_cast<TournamentLeague>(number - 1);
  return league;
}

std::string TournamentPrizes::SpriteOf(TournamentLeague league) {
  return "league_" + Utilities::ToLower(EnumName(league));
}

void TournamentPrizes::ShowMove(Image& oldLeague, Image& arrow, Image& newLeague, TournamentLeague before,
                                TournamentLeague now) {
  oldLeague.sprite = Sprite::Find(SpriteOf(before));
  newLeague.sprite = Sprite::Find(SpriteOf(now));
  arrow.color = Color::Parse(now > before ? "#37B934" : "#F0505A", {});
  arrow.object->SetLocalRotation(now > before ? -45 : -135);
  for (const Image* part : {&oldLeague, &arrow}) part->object->SetActive(now != before);
  // Without a move the old league and the arrow are hidden, so the one picture left goes to the
  // middle.
  if (now == before) newLeague.object->Rect()->anchoredPosition.x = 0;
}

// --- Prizes

namespace {

// By the player's league or, where a room is one of levels ("100-150"), by these.
int PercentOf(const TournamentData& tournament) {
  const std::string room = tournament.HasRoom() ? tournament.myTournamentData->RoomType() : "";
  std::int64_t firstLevel = 0;
  // A room "100-150" gives (300 - 100) / 50 * 10 = 40 off, so 60 percent. The division comes first
  // and drops the rest: 120 gives 3 steps and 70 percent. Without such a room the league's rate
  // decides.
  if (const std::size_t dash = room.find('-'); dash != room.npos && types::ReadNumber(room.substr(0, dash), firstLevel))
    return 100 - (300 - static_cast<int>(firstLevel)) / 50 * 10;
  const auto& rates = tournament.settings.rewardReduceRate;
  const auto rate = rates.find(SaveManager::publicData().currentLeague);
  // A league that has no rate gets the full prize.
  return rate == rates.end() ? 100 : rate->second;
}

}  // namespace

TournamentPrizes::MainPrize TournamentPrizes::MainPrizeOf(const TournamentSetting& tournament) {
  if (tournament.tournamentPrizes.empty()) return MainPrize::Gems;
  const std::vector<std::string>& first = tournament.tournamentPrizes.front().prizes;
  const auto find = [&](const char* kind) {
    return std::ranges::find_if(first, [kind](const std::string& prize) { return prize.find(kind) != prize.npos; });
  };
  if (find("seasonal") != first.end()) return MainPrize::Coupons;
  // Whichever comes first in the list wins. A kind that is missing is found at the end, so with
  // neither of them the answer is gems.
  return find("money") < find("gem") ? MainPrize::Coins : MainPrize::Gems;
}

std::vector<std::string> TournamentPrizes::Reduced(const TournamentData& tournament,
                                                   const std::vector<std::string>& rewards) {
  std::vector<std::string> reduced;
  for (const std::string& reward : rewards) {
    // The amount stands before the first blank: "250 gem" at 60 percent becomes "150 gem", and 25
    // at 90 percent becomes 22, rounded down. Rewards that are infinite or have no number stay
    // whole. Without a blank the whole text is read as the number, and std::min keeps substr
    // within the text.
    const std::size_t blank = reward.find(' ');
    std::int64_t amount = 0;
    const bool isCounted = reward.find("infinite") == reward.npos && types::ReadNumber(reward.substr(0, blank), amount);
    reduced.push_back(isCounted ? std::to_string(amount * PercentOf(tournament) / 100) +
                                      reward.substr(std::min(blank, reward.size()))
                                : reward);
  }
  return reduced;
}

std::vector<std::string> TournamentPrizes::OfPlace(const TournamentData& tournament, int place) {
  // The first range that holds the place decides, and a place in none gets an empty list.
  for (const TournamentPrize& prize : tournament.settings.tournamentPrizes)
    if (prize.IsPrizeInRange(place)) return Reduced(tournament, prize.prizes);
  return {};
}

void TournamentPrizes::Show(SceneObject& row, const std::vector<std::string>& prizes) {
  FillRows(row, Utilities::ParseRegular(prizes), [](SceneObject& one, const RegularData& prize) {
    one.Find("Picture")->Get<Image>()->sprite = Sprite::Find(prize.texture);
    one.Find("Amount")->Get<Text>()->SetText(prize.amountString);
  });
}

bool TournamentPrizes::IsStepDue(const TournamentData& tournament) {
  if (!tournament.HasRoom()) return false;
  const auto& prizes = tournament.settings.tournamentProgressPrizes;
  // The number of prizes already claimed is also the index of the next one: after two, prizes[2]
  // is due. Past the last one nothing is.
  const auto next = static_cast<std::size_t>(tournament.myTournamentData->progressClaimed);
  return next < prizes.size() && tournament.myTournamentData->progress >= prizes[next].GetProgressTarget();
}

// One that another device took counts as taken here, too.
void TournamentPrizes::ClaimStep(TournamentData& tournament, Callback<Failure> onPaid) {
  // Needs a prize that is due, as IsStepDue tells. The index is kept for the answer, since the
  // count may have moved by then.
  const int index = tournament.myTournamentData->progressClaimed;
  const auto& prizes = tournament.settings.tournamentProgressPrizes.at(static_cast<std::size_t>(index)).prizes;
  // Each prize has a mark of its own under the player's entry, so one claim doesn't stand in the
  // way of the next.
  steps.Take({.mark = tournament.MyPath() + "/progressPrizes/" + std::to_string(index),
              .details = Json::Write(
                  Result{.tournament = tournament.settings.id, .rewards = Reduced(tournament, prizes), .step = index})},
             {&tournament, [&tournament, index, onPaid](Failure failure) {
                constexpr int taken = 409;
                if (failure && failure.errorCode != taken) return onPaid(failure);
                // The claim's own function may have counted this one already. CountStep keeps the
                // larger number, so doing it twice changes nothing.
                tournament.CountStep(index);
                onPaid({});
              }});
}

namespace {

void ClaimResult(const TournamentData& tournament, Callback<Failure> onPaid) {
  const int rank = tournament.Rank();
  // One mark covers the whole result. The rewards are worked out now, with the league that the
  // player has before the move.
  resultClaims.Take({.mark = tournament.MyPath() + "/hasClaimed",
                     .details = Json::Write(Result{.tournament = tournament.settings.id,
                                                   .rank = rank,
                                                   .rewards = TournamentPrizes::OfPlace(tournament, rank)})},
                    std::move(onPaid));
}

}  // namespace

void TournamentPrizes::Claim(TournamentData& tournament, Callback<Failure> onPaid) {
  if (!IsStepDue(tournament)) return ClaimResult(tournament, std::move(onPaid));
  ClaimStep(tournament, {&tournament, [&tournament, onPaid](Failure failure) {
                           // Starts over after each paid prize. The count has gone up by then, so
                           // this ends: with three due, three claims run one after another and the
                           // result is the fourth.
                           if (!failure) return Claim(tournament, onPaid);
                           // A final failure gives up the prizes for points that are left, but not
                           // the result. Any other is handed to the caller with the count
                           // unchanged, so a new call begins at the same prize.
                           failure.isFinal ? ClaimResult(tournament, onPaid) : onPaid(failure);
                         }});
}
