#pragma once

#include <string>
#include <vector>

#include "backend/cloud/Failure.h"
#include "engine/Callback.h"
#include "social/tournaments/TournamentRecords.h"

class Image;
class SceneObject;
class TournamentData;

// What a tournament gives this player.
namespace TournamentPrizes {

TournamentLeague League();
// Places up to 15 lead to the next one, those from 36 on back.
TournamentLeague LeagueAfter(TournamentLeague league, int place);
std::string SpriteOf(TournamentLeague league);  // the name of its shield
// The shield of the new league, and an arrow to it from the old one's. A league that stays stands alone, in the middle.
void ShowMove(Image& oldLeague, Image& arrow, Image& newLeague, TournamentLeague before, TournamentLeague now);

// By which pictures tell what a tournament is about: coupons if there are any, else what comes first.
enum class MainPrize { Gems, Coins, Coupons };
MainPrize MainPrizeOf(const TournamentSetting& tournament);

// Higher leagues win more; what lasts for a time is never less.
std::vector<std::string> Reduced(const TournamentData& tournament, const std::vector<std::string>& rewards);
// Of that place; none when it wins nothing.
std::vector<std::string> OfPlace(const TournamentData& tournament, int place);
// A row for each, with its "Picture" and "Amount".
void Show(SceneObject& row, const std::vector<std::string>& prizes);

// Of the prizes for points, whether the next one was reached.
bool IsStepDue(const TournamentData& tournament);
void ClaimStep(TournamentData& tournament, Callback<Failure> onPaid);
// Settles an ended tournament: prize, medal (for the first three) and league come together, with or without a prize,
// after all that was reached on the way. Then it's gone.
void Claim(TournamentData& tournament, Callback<Failure> onPaid);

}  // namespace TournamentPrizes
