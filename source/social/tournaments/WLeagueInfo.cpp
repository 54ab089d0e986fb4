/*
 * Compares the player's league before and after a tournament, picks one of five sets of texts,
 * fills the window with it and reports the outcome. Init does all of this in one go and calls
 * Slide only if the league has changed. The choice of text and the colour both rest on the numeric
 * order of TournamentLeague, with Sapphire taken as the highest.
 */
#include "social/tournaments/WLeagueInfo.h"

#include <array>

#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "social/tournaments/TournamentPrizes.h"

template struct Registered<WLeagueInfo>;

void WLeagueInfo::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("titleText", titleText)("oldLeague", oldLeague)("newLeague", newLeague)("arrow", arrow)("highest", highest);
  f("leagueName", leagueName)("description", description);
}

namespace {

// title and key are looked up for translation, with shownTitle and text as their fallbacks. report
// goes to the event log untranslated, so both kinds of rise are logged under one name.
struct Change {
  const char *title, *shownTitle, *key, *text, *report;
};
constexpr Change rose{"awesome", "Awesome", "league_promote",
                      "You've moved up! Keep your pace and go for the highest league.", "League Promoted"};
constexpr Change reachedTop{"awesome", "Awesome", "league_promote_highest",
                            "You've made it to the highest league. Great!", "League Promoted"};
constexpr Change fell{"oh_no", "Oh no", "league_demote", "You've moved down. Chin up, next time you'll be back!",
                      "League Demoted"};
constexpr Change stayed{"well_done", "Well done", "league_stay",
                        "You keep your league. In a higher one the prizes are bigger!", "League Stayed"};
constexpr Change onTop{"well_done", "Well done", "league_stay_highest",
                       "You've held your place in the highest league. Great!", "League Stayed"};

// Indexed by the league's number, so the order must follow the enum. at() throws for a league
// beyond the sixth.
constexpr std::array colors{"#DFA56D", "#D77E59", "#DFE5EB", "#FAC53C", "#89DB34", "#00C8FF"};

}  // namespace

void WLeagueInfo::Init(TournamentLeague currentLeague, TournamentLeague prevLeague) {
  const bool isHighest = currentLeague == TournamentLeague::Sapphire;
  const bool hasChanged = currentLeague != prevLeague;
  // Coming up to Sapphire gives reachedTop, staying there gives onTop. A fall needs no such test,
  // since nobody drops into the highest league.
  const Change& change = currentLeague > prevLeague   ? isHighest ? reachedTop : rose
                         : currentLeague < prevLeague ? fell
                         : isHighest                  ? onTop
                                                      : stayed;
  SetText(*titleText, outside->translate(change.title, change.shownTitle));
  SetText(*description, outside->translate(change.key, change.text));
  const std::string name(EnumName(currentLeague));
  SetText(*leagueName, outside->translate(Utilities::ToLower(name) + "_league", name + " League"));
  leagueName->color = Color::Parse(colors.at(static_cast<std::size_t>(currentLeague)), {});
  TournamentPrizes::ShowMove(*oldLeague, *arrow, *newLeague, prevLeague, currentLeague);
  // Only for holding the top. Whoever has just reached it sees the shields move instead.
  highest->SetActive(isHighest && !hasChanged);
  if (hasChanged) Slide();

  WrapperClass::LogEvent(change.report, {{"league", std::string(EnumName(prevLeague))}}, true);
  // "change" tells the direction alone: a rise by two leagues is still "1".
  if (hasChanged)
    LoyaltyFunctions::TrackAction("RANK_CHANGED", {{"name", "tournament_league"},
                                                   {"number", std::to_string(static_cast<int>(currentLeague))},
                                                   {"coins", "0"},
                                                   {"change", currentLeague > prevLeague ? "1" : "-1"}});
}

// The new shield pushes the old one out.
void WLeagueInfo::Slide() {
  // Read before the shield is shifted by 500, because this is where the tween has to bring it back
  // to.
  const Vector2 place = newLeague->object->Rect()->anchoredPosition;
  newLeague->object->Rect()->anchoredPosition.x = place.x + 500;
  newLeague->object->SetLocalScale({0, 0});
  TweenScale(newLeague->object, 1, 0.5f).Delay(0.5f).Ease(Ease::OutBack).RealTime();
  TweenAnchored(newLeague->object, place, 0.5f).Delay(0.5f).Ease(Ease::OutBack).RealTime();
}
