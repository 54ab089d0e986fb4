/*
 * Fills one row of the ranking from a tournament and one participant. Show works out the place
 * once and hands it to the medal or badge, the league hint and the prizes. The frame is shared:
 * the first place takes it before the last title may, so ShowRank has to run before ShowLastTitle.
 * The user's id is kept, so the title can be asked for again later without the participant.
 */
#include "social/tournaments/TournamentListItem.h"

#include <array>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/language/RightToLeft.h"
#include "social/friends/SocialProfilePicture.h"
#include "social/leaderboard/MonthMedal.h"
#include "social/tournaments/TournamentData.h"
#include "social/tournaments/TournamentPrizes.h"

template struct Registered<TournamentListItem>;

void TournamentListItem::Describe(Fields& f) {
  f("background", background)("medal", medal)("badge", badge)("rank", rank)("face", face)("frame", frame);
  f("crown", crown)("playerName", playerName)("lastTitle", lastTitle)("target", target)("progress", progress);
  f("league", league)("arrow", arrow)("prize", prize)("room", room);
}

void TournamentListItem::Show(const TournamentData& tournament, const UserTournamentData& participant) {
  userId = participant.userId;
  const bool isOwn = userId == outside->userId();
  // A rank of -1 means that there is no result yet, so the place comes from comparing points with
  // the room.
  const int place = participant.rank != -1 ? participant.rank : tournament.GetRank(participant.progress);
  playerName->SetText(Utilities::TryFixArabicText(participant.playerName));
  progress->SetText(Utilities::AddCommas(participant.progress));
  face->UpdateProfileIcon(isOwn ? SaveManager::publicData().profileFaceName : participant.profileFaceName,
                          participant.facebookId);
  face->LeadTo(participant.userId, participant.playerName);
  room->SetActive(participant.hasFreeDecor && WProfile::OffersVisits());
  const auto& targets = tournament.settings.targets;
  target->sprite = Sprite::Find(targets.at(0).conditions.at(0).GetTargetSprite());
  ShowRank(place, isOwn);
  ShowLeague(tournament, place);
  ShowLastTitle();
  TournamentPrizes::Show(*prize, TournamentPrizes::OfPlace(tournament, place));
}

void TournamentListItem::ShowRank(int place, bool isOwn) {
  constexpr std::array medals{"gold_medal", "silver_medal", "bronze_medal"};
  // Places 1 to 3 index the medals as 0 to 2. Other places, -1 too, get the badge.
  const bool hasMedal = place >= 1 && place <= static_cast<int>(medals.size());
  medal->object->SetActive(hasMedal);
  badge->object->SetActive(!hasMedal);
  crown->object->SetActive(place == 1);
  frame->object->SetActive(place == 1);
  frame->sprite = Sprite::Find("title_frame_1");
  if (hasMedal) medal->sprite = Sprite::Find(medals.at(static_cast<std::size_t>(place) - 1));
  badge->sprite = Sprite::Find(isOwn ? "circle_blue_bg" : "circle_yellow_bg");
  rank->SetText(std::to_string(place));
  background->color = Color::Parse(place == 1 ? "#FFD24D" : isOwn ? "#B4F1FA" : "#FFECB1", {});
}

void TournamentListItem::ShowLeague(const TournamentData& tournament, int place) {
  const TournamentLeague now = TournamentPrizes::League(), next = TournamentPrizes::LeagueAfter(now, place);
  // Staying in a league shows no hint, and small tournaments don't move leagues at all.
  league->object->SetActive(next != now && !tournament.settings.IsMini());
  league->sprite = Sprite::Find(TournamentPrizes::SpriteOf(next));
  const bool isUp = next > now;
  arrow->object->SetLocalRotation(isUp ? 0.f : 180.f);
  arrow->color = Color::Parse(isUp ? "#37B934" : "#F0505A", {});
}

void TournamentListItem::ShowLastTitle() {
  const int medal = lastTitle->Show(userId);
  // Without a title there is nothing to frame. A frame that is already on stays as it is, so the
  // leader keeps the one that ShowRank gave.
  if (medal == 0 || frame->object->IsActive()) return;
  frame->object->SetActive(true);
  frame->sprite = Sprite::Find("title_frame_" + std::to_string(medal));
}
