/*
 * Fills one row of the standings from a player's record. Show passes the ranks on to ShowRank and
 * ShowChange and sets the rest itself. Parts that depend on the player are switched both on and
 * off, so a row can be filled again for somebody else. The face in the player's own row comes from
 * the save and not from the record.
 */
#include "social/leaderboard/LeaderboardListItem.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "social/friends/SocialProfilePicture.h"
#include "social/leaderboard/MonthMedal.h"
#include "social/tournaments/TournamentRecords.h"

template struct Registered<LeaderboardListItem>;

namespace {

constexpr std::array medals{"gold_medal", "silver_medal", "bronze_medal"};

constexpr Color Of(int red, int green, int blue) {
  return {static_cast<float>(red) / 255, static_cast<float>(green) / 255, static_cast<float>(blue) / 255};
}
constexpr Color own = Of(176, 255, 251), other = Of(255, 255, 225), up = Of(0, 165, 14), down = Of(255, 0, 0);

}  // namespace

void LeaderboardListItem::Describe(Fields& f) {
  f("background", background)("medal", medal)("rankText", rankText)("change", change)("noChange", noChange);
  f("picture", picture)("room", room)("nameText", nameText)("progressText", progressText)("lastTitle", lastTitle);
}

// A row without an id is the player's own.
void LeaderboardListItem::Show(const UserLeaderboardData& player) {
  const PublicData& me = SaveManager::publicData();
  const bool isOwn = player.id.empty() || player.id == outside->userId();
  ShowRank(player.rank);
  ShowChange(player.rank, player.prevRank);
  lastTitle->Show(player.id);
  // The saved name stands in only in the player's own row, and only if the record has none.
  nameText->SetText(Utilities::TryFixArabicText(isOwn && player.name.empty() ? me.playerName : player.name));
  // A player without points may come with a progress of -1, which is shown as 0.
  progressText->SetText(Utilities::AddCommas(std::max(player.progress, 0)));
  picture->UpdateProfileIcon(isOwn ? me.profileFaceName : player.profileFaceName, player.facebookId);
  picture->LeadTo(player.id, player.name);
  room->SetActive(player.hasFreeDecor && WProfile::OffersVisits());
  background->color = isOwn ? own : other;
}

// Rank 2 takes the picture at index 1, silver. Rank 4 is written as "#4", and 0 or less, no place,
// as "-".
void LeaderboardListItem::ShowRank(int rank) {
  const bool hasMedal = rank >= 1 && rank <= 3;
  medal->object->SetActive(hasMedal);
  rankText->object->SetActive(!hasMedal);
  if (hasMedal)
    medal->sprite = Core::Instance()->PictureOf(medals[static_cast<std::size_t>(rank - 1)]);
  else
    rankText->SetText(rank > 0 ? "#" + Utilities::AddCommas(rank) : "-");
}

// Who had no place yesterday has come a long way.
void LeaderboardListItem::ShowChange(int rank, int prevRank) {
  // From place 12 to 5 the way is 7 with the arrow up; from 5 to 12 it's 7 with the arrow turned
  // and red. A previous rank of -1 means none, so its difference is never shown as a number.
  const int way = std::abs(prevRank - rank);
  const bool isNew = prevRank == -1;
  // Without a rank today both signs are hidden; with one, exactly one of them shows.
  change->SetActive(rank > 0 && (isNew || way > 0));
  noChange->SetActive(rank > 0 && !isNew && way == 0);
  const bool hasFallen = !isNew && rank > prevRank;
  change->FindBelow("Amount")->Get<Text>()->SetText(isNew || way > 99 ? "99+" : std::to_string(way));
  SceneObject* arrow = change->FindBelow("Arrow");
  arrow->SetLocalRotation(hasFallen ? 180 : 0);
  arrow->Get<Image>()->color = hasFallen ? down : up;
}
