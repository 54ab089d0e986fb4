/*
 * Counts, during a level, what the player gathers for a tournament, and shows the points after a
 * win. When a field is made, SetUp notes the level's worth and asks for a counter to be hung under
 * the condition that some race is earning. Show then ties the counter to the race's first
 * condition and to the game status, whose additions refresh the number and may bring praise. The
 * status holds the amounts, and the counter reads them from there.
 */
#include "social/tournaments/TournamentCounter.h"

#include <algorithm>

#include "board/GameStatus.h"
#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "session/FieldAssistant.h"
#include "shell/Feature.h"
#include "social/tournaments/TournamentManager.h"

template struct Registered<TournamentCounter>;

namespace {

// Kept outside the counter, so that a new counter in a later level knows of the explanation too.
RunState<bool> hasExplained;

bool IsAnyEarning() { return !Tournaments().GetEarning().empty(); }

// front() needs a list that isn't empty, which is why IsAnyEarning is the condition given beside
// this function. The check of FirstCondition matters for Show, which uses the condition without
// asking again.
void HangCounter() {
  const auto race = Tournaments().GetEarning().front();
  if (!race->FirstCondition() || !Utilities::IsCurrentVersionEnough(race->settings.androidVersion)) return;
  FieldAssistant::main->events->AddCounter("Level/TournamentCounter")->Get<TournamentCounter>()->Show(race);
}

void SetUp() {
  if (!LevelData::Instance()->IsNormal()) return;
  // The worth is noted before and apart from the counter, so it is there even if no counter gets
  // hung.
  TournamentCounter::NoteWorth();
  FieldAssistant::main->events->HangOnce(&IsAnyEarning, &HangCounter);
}

// What the won level brought, over its screen.
Routine<> ShowPoints() {
  const int points = Tournaments().wonPoints;
  if (points <= 0) co_return;
  const Ref<SceneObject> shown = FieldAssistant::main->events->AddPrize("Level/TournamentPoints");
  shown->GetBelow<Text>()->SetText("+" + Utilities::AddCommas(points));
  shown->FindBelow("Target")->Get<Image>()->sprite = Sprite::Find(Tournaments().wonTarget);
  // It starts at no size, grows past its full size and settles within 0.35 seconds, then stays for
  // 0.8 more.
  shown->SetLocalScale({0, 0});
  co_await TweenScale(shown, 1, 0.35f).Ease(Ease::OutBack);
  co_await Seconds(0.8f);
}

const Feature tournamentPoints("tournaments", {.showWin = &ShowPoints, .onFieldMade = &SetUp});

}  // namespace

void TournamentCounter::Describe(Fields& f) {
  f("amount", amount)("target", target)("bonus", bonus);
  f.Operation<&TournamentCounter::Explain>("Explain", this);
}

// Without failures the level is worth 100, after one 70, after two 50. From the third on the index
// is held at the last entry, so five failures give 30 just as three do.
void TournamentCounter::NoteWorth() {
  constexpr std::array points{100, 70, 50, 30};
  const auto failures = static_cast<std::size_t>(SaveManager::playerData().consecutiveFailCount);
  GameStatus::Instance().Set(Status::earn_points, points.at(std::min(failures, points.size() - 1)));
}

// Call it once for a counter, with a tournament whose FirstCondition isn't null, since it adds
// listeners each time.
void TournamentCounter::Show(std::shared_ptr<TournamentData> shown) {
  tournament = std::move(shown);
  const TournamentGameCondition* condition = tournament->FirstCondition();
  counted = condition->Status();
  target->sprite = Sprite::Find(condition->GetTargetSprite());
  const int percent = Tournaments().GetCurrentBonusPointPercentage();
  bonus->SetActive(percent > 0);
  bonus->GetBelow<Text>()->SetText("+" + std::to_string(percent) + "%");
  GameStatus& statistics = GameStatus::Instance();
  // Moves are counted down rather than gathered, so the status must get its starting value before
  // the text below reads it.
  if (counted == Status::earn_moves) {
    SessionInfo::current->onUpdateTournamentProgress.Add(this, &TournamentCounter::OnMoves);
    statistics.Set(counted, SessionInfo::current->GetMovesCount());
  }
  amount->SetText(std::to_string(statistics.CurrentSessionStatus()[counted]));
  statistics.OnGameStatusAdd.Add(this, &TournamentCounter::OnStatus);
}

// Before Show there is no tournament and nothing happens. The end is told on the player's turn,
// not in the middle of the board's own work, and before Destroy, because the message needs the
// object.
void TournamentCounter::OnFrame() {
  if (!tournament || !tournament->IsTournamentEnded() || !FieldAssistant::IsPlayersTurn()) return;
  FieldEvents::Explain(*object, outside->translate("tournament_over", "This tournament is over!"));
  object->Destroy();
}

// Returns whether it explained anything. For a tournament that isn't mini the shared flag stays
// untouched, as the left side already decides.
bool TournamentCounter::ExplainOnce() {
  if (!tournament->settings.IsMini() || std::exchange(*hasExplained, true)) return false;
  Explain();
  return true;
}

void TournamentCounter::OnStatus(Status status, int) {
  if (status != counted) return;
  // The new total is read from the status; the amount that was added doesn't matter here.
  amount->SetText(std::to_string(GameStatus::Instance().CurrentSessionStatus()[counted]));
  TweenScale(amount->object, 1.25f, 0.1f).Loop(true, 2);
  // Many additions may come in one move. The flag lets a single Praise wait for all of them.
  if (!std::exchange(isPraising, true)) StartRoutine(Praise());
}

// Once the level's target is complete the number is frozen, so moves that go after that no longer
// lower it.
void TournamentCounter::OnMoves(int left) {
  if (SessionInfo::current->IsCompleteTarget()) return;
  GameStatus::Instance().Set(counted, left);
  amount->SetText(std::to_string(left));
}

// Once the board has come to rest, and only when a good deal was added since the last time.
Routine<> TournamentCounter::Praise() {
  co_await Until([] { return SessionInfo::IsIn(PlayingMode::Wait); });
  // Cleared before the amount is looked at, so that the next addition can start a new wait even
  // when this one ends without praise.
  isPraising = false;
  constexpr int least = 10;
  const int collected = GameStatus::Instance().CurrentSessionStatus()[counted];
  // From 0, a total of 7 is passed over and keeps lastPraised at 0; a total of 12 is praised, and
  // the next praise needs 22.
  if (collected - lastPraised < least) co_return;
  lastPraised = collected;
  FieldEvents::Explain(*object, Utilities::Replace(outside->translate("collect_tournament_target",
                                                                      "Nice! You've collected {0}, keep it up!"),
                                                   "{0}", std::to_string(collected)));
}

// The same question decides in CurrentTargets which targets count: without a room they are the
// ones for getting in.
void TournamentCounter::Explain() {
  FieldEvents::Explain(*object,
                       tournament->HasRoom()
                           ? outside->translate("tournament_progress_help", "Win, and this counts for the tournament.")
                           : outside->translate("tournament_entry_help", "These get you in once you win the level."));
}
