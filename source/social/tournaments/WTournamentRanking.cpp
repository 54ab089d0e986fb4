// The tournament's ranking, and how the player's own row climbs there.

#include <algorithm>

#include "engine/CanvasGroup.h"
#include "engine/EnumNames.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "engine/Templates.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "social/tournaments/TournamentListItem.h"
#include "social/tournaments/TournamentManager.h"
#include "social/tournaments/TournamentPrizes.h"
#include "social/tournaments/TournamentProgressPoints.h"
#include "social/tournaments/WTournament.h"

namespace {
// Load closes the window after this time, unless OnLoaded has set hasFetchedData by then.
constexpr float longestRead = 20;  // seconds, for two answers of the cloud
constexpr float askAgain = 20;
}

// Who waits for the result asks for it every now and then.
void WTournament::Load() {
  spinner->SetActive(true);
  tournament->LoadMyProgressInThisTournament(true, {this, &WTournament::OnLoaded});
  // On the Ranked view each call plans the next one, so the asking goes on until the view has
  // changed, and no timeout closes the window.
  if (view == View::Ranked) {
    After(this, askAgain, [this] {
      if (view == View::Ranked) Load();
    }).RealTime();
    return;
  }
  After(this, longestRead, [this] {
    if (!hasFetchedData) CloseForNoData();
  }).RealTime();
}

void WTournament::OnLoaded() {
  hasFetchedData = true;
  // While the player still waits on the Ranked view, an answer that changes nothing must not build
  // the page anew. UpdateView runs for the other views, or once ViewNow gives a different one.
  if (view != View::Ranked || ViewNow() != view) UpdateView();
}

void WTournament::ShowRanking() {
  ShowPage(rankingPage);
  spinner->SetActive(false);
  const bool isMini = tournament->settings.IsMini();
  const TournamentLeague league = TournamentPrizes::League();
  emblem->object->SetActive(!isMini);
  emblem->sprite = Sprite::Find(TournamentPrizes::SpriteOf(league));
  const std::string name(EnumName(league));
  SetText(*leagueName, outside->translate(Utilities::ToLower(name) + "_league", name + " League"));

  ShowPlayers(*firstRank, *row);
  if (tournament->settings.IsDesigner()) progressPoints->Show(tournament);

  TournamentManager& manager = Tournaments();
  // The old place is read before the new one overwrites it, so the same climb isn't shown again at
  // the next visit.
  const int now = tournament->Place(), before = manager.PrevRank(tournament->settings.id);
  manager.SetPrevRank(tournament->settings.id, now);
  // The climb can start only from a place that the present list has. With 10 players, a stored 0
  // or 12 is replaced by the place of now, and ShowRise then just scrolls there.
  const bool isSeen = before > 0 && before <= static_cast<int>(tournament->ranking.size());
  StartRoutine(ShowRise(isSeen ? before : now));
}

// Fills the separate first place and the rows below it, for the ranking and for the result. The
// ranking must have at least one player, as front() is taken unchecked.
void WTournament::ShowPlayers(TournamentListItem& first, SceneObject& line) const {
  const std::vector<UserTournamentData>& players = tournament->ranking;
  first.object->SetActive(true);
  first.Show(*tournament, players.front());
  int place = 1;
  FillRows(line, std::vector(players.begin() + 1, players.end()),
           [&](SceneObject& each, const UserTournamentData& player) {
             // Rows are named by their place, beginning with "2", and OwnRow finds the player's
             // row by that name.
             each.name = std::to_string(++place);
             each.Get<TournamentListItem>()->Show(*tournament, player);
           });
}

// --- Places in the list. The first one stands above it.

namespace {

constexpr float rowHeight = 122;  // with the gap

// In the middle, as far as there are others around it.
float RowPlace(const ScrollView& list, int place) {
  // A list shorter than its view gives a negative difference. The 0 keeps it unscrolled, and keeps
  // the upper limit of the clamp from falling below the lower one.
  const float height = list.object->Rect()->Size().y, most = std::max(0.f, list.content->Rect()->Size().y - height);
  // Half of the rows that fit go above the wanted one. A view 800 high fits 6 rows, so 3 go above:
  // place 10 scrolls to (10 - 2 - 3) * 122 = 610, while place 3 would give -244 and stays at 0.
  // The 2 is there because the list begins with place 2.
  const int above = static_cast<int>(height / rowHeight) / 2;
  return std::clamp(static_cast<float>(place - 2 - above) * rowHeight, 0.f, most);
}

void ScrollTo(ScrollView& list, int place) {
  list.Stop();
  list.content->Rect()->anchoredPosition.y = RowPlace(list, place);
}

}  // namespace

Routine<> WTournament::ShowOwnPlace() {
  co_await NextFrame();  // the rows have their places
  ScrollTo(*result, tournament->Place());
}

// Null if the list has no row of that name, so callers check it.
SceneObject* WTournament::OwnRow() const {
  const int place = tournament->Place();
  return place == 1 ? firstRank->object : ranking->content->Find(std::to_string(place));
}

// The player's row leaves the old place, and the list moves along with it to the new one.
Routine<> WTournament::ShowRise(int before) {
  const int now = tournament->Place();
  co_await NextFrame();  // the rows have their places
  ScrollTo(*ranking, before);
  if (before == now) co_return;
  SceneObject* target = OwnRow();
  if (!target) co_return;
  const Ref<SceneObject> own = target;
  // A copy on the page makes the flight, since the real row already stands at its new place inside
  // the list.
  SceneObject* made = Templates::Make("Windows/Decor/WTournament/Row", rankingPage);
  const Ref<SceneObject> copy = made;
  const auto& players = tournament->ranking;
  made->Get<TournamentListItem>()->Show(*tournament, players.at(static_cast<std::size_t>(now) - 1));
  // Made transparent rather than inactive, the row keeps its gap in the list for the copy to land
  // in.
  own->GetOrAdd<CanvasGroup>()->alpha = 0;
  const Vector2 listTop = ranking->object->Rect()->anchoredPosition + Vector2{0, ranking->object->Rect()->Size().y / 2};
  // Where a place is on the page once the list is scrolled for it. In the 800 high view with a
  // long list, place 10 is 8 * 122 - 610 + 55 = 421 below the top. The first place stands outside
  // the list and doesn't scroll.
  const auto placeOf = [&](int place) {
    if (place == 1) return firstRank->object->Rect()->anchoredPosition;
    return listTop - Vector2{0, static_cast<float>(place - 2) * rowHeight - RowPlace(*ranking, place) + 55};
  };
  copy->Rect()->anchoredPosition = placeOf(before);
  TweenScale(copy, 1.08f, 0.2f).RealTime();
  co_await RealSeconds(0.4f);
  constexpr float flight = 0.8f;
  // The copy and the list share duration and easing, so they arrive together and the copy ends
  // over the gap.
  TweenAnchored(copy, placeOf(now), flight).Ease(Ease::InOutQuad).RealTime();
  TweenAnchoredY(ranking->content, RowPlace(*ranking, now), flight).Ease(Ease::InOutQuad).RealTime();
  co_await RealSeconds(flight);
  co_await TweenScale(copy, 1, 0.25f).Ease(Ease::OutBounce).RealTime();
  // The real row comes back before the copy goes, so that the player's row doesn't vanish in
  // between.
  own->Get<CanvasGroup>()->alpha = 1;
  copy->Destroy();
  // A smaller number is a better place: from 8 to 5 there is confetti, from 5 to 8 there is none.
  if (now < before) confetti->SetActive(true);
}
