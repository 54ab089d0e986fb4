/*
 * Shows what a lost level takes besides a life: the progress in one tournament and a step of one
 * quest. OnEnable works out both halves anew, and each switches its own containers on or off, so
 * either can stay empty. The counts are only read here. The page ends with "continue", from the
 * button or the back key, which makes SessionAssistant leave.
 */
#include "session/levelend/WProgressLoseInfo.h"

#include <algorithm>
#include <array>

#include "board/GameStatus.h"
#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "events/quests/QuestManagerV2.h"
#include "events/quests/VivuzuDedidu.h"
#include "foundation/SaveManager.h"
#include "session/SessionAssistant.h"
#include "shell/Core.h"
#include "social/tournaments/TournamentManager.h"

template struct Registered<WProgressLoseInfo>;

void WProgressLoseInfo::Describe(Fields& f) {
  f("tournamentProgressText", tournamentProgressText)("tournamentTargetImage", tournamentTargetImage);
  f("tournamentProgressContainer", tournamentProgressContainer)("tournamentTrophyBefore", tournamentTrophyBefore);
  f("tournamentTrophyBeforeText", tournamentTrophyBeforeText)("tournamentTrophyAfter", tournamentTrophyAfter);
  f("tournamentTrophyAfterText", tournamentTrophyAfterText)("tournamentTrophyContainer", tournamentTrophyContainer);
  f("trophySprites", trophySprites)("divevidUzaziruvuProgressText", divevidUzaziruvuProgressText);
  f("divevidUzaziruvuProgressContainer", divevidUzaziruvuProgressContainer);
  f("vivuzuDediduProgressAfterText", vivuzuDediduProgressAfterText);
  f("vivuzuDediduProgressBeforeText", vivuzuDediduProgressBeforeText);
  f("vivuzuDediduProgressContainer", vivuzuDediduProgressContainer);
  f("vivuzuDediduBeforeReward", vivuzuDediduBeforeReward)("vivuzuDediduAfterReward", vivuzuDediduAfterReward);
  f.Operation<&WProgressLoseInfo::OnButtonClick>("OnButtonClick", this);
}

void WProgressLoseInfo::OnEnable() {
  IsShowing = true;
  ShowTournament();
  ShowQuest();
}

// --- Tournaments

// The first that this attempt did something for.
void WProgressLoseInfo::ShowTournament() {
  // Both start hidden, because ShowProgress leaves them alone when a tournament has nothing to
  // show, and an earlier showing would remain.
  tournamentTrophyContainer->SetActive(false);
  tournamentProgressContainer->SetActive(false);
  for (const auto& tournament : Tournaments().GetEarning())
    if (ShowProgress(*tournament)) return;
}

// Gives false without touching the page when there is no condition or nothing was done for it, so
// that the loop tries the next tournament.
bool WProgressLoseInfo::ShowProgress(const TournamentData& tournament) {
  const TournamentGameCondition* condition = tournament.FirstCondition();
  const int done = condition ? GameStatus::Instance().CurrentSessionStatus()[condition->Status()] : 0;
  if (done < 1) return false;
  // The condition can't be null here: without one, done is 0 and the method has returned.
  tournamentTargetImage->sprite = Sprite::Find(condition->GetTargetSprite());
  tournamentProgressText->SetText(std::to_string(done));
  const bool isForPoints = tournament.HasRoom() && condition->Status() == Status::earn_points;
  const int failures = SaveManager::playerData().consecutiveFailCount;
  ShowTrophies(failures);
  // The last sprite has no worse one to fall to. With four sprites, 2 failures still show a drop,
  // but 3 don't, as 3 < 3 is false; then both containers stay hidden, and the search still ends.
  tournamentTrophyContainer->SetActive(isForPoints && failures < static_cast<int>(trophySprites.size()) - 1);
  tournamentProgressContainer->SetActive(!isForPoints);
  return true;
}

// Each failure in a row shrinks the share, down to the last one.
void WProgressLoseInfo::ShowTrophies(int failures) {
  // In percent, by failures in a row. trophySprites needs a picture for each place that is shown,
  // or at() throws.
  constexpr std::array shares{100, 70, 50, 30};
  const auto show = [&](int place, Image& trophy, Text& text) {
    // Places past the end take the last share. One failure shows 70% before and 50% after; three
    // show 30% on both sides.
    const std::size_t index = std::min<std::size_t>(static_cast<std::size_t>(place), shares.size() - 1);
    trophy.sprite = trophySprites.at(index);
    text.SetText(std::to_string(shares[index]) + "%");
  };
  show(failures, *tournamentTrophyBefore, *tournamentTrophyBeforeText);
  show(failures + 1, *tournamentTrophyAfter, *tournamentTrophyAfterText);
}

// --- Quests

void WProgressLoseInfo::ShowQuest() {
  using Quest = QuestManagerV2::QuestType;
  const QuestManagerV2& quests = QuestManagerV2::Instance();
  const bool isNormal = LevelData::Instance()->IsNormal();
  // The first quest goes before the second: the jar is asked for only when cookies is 0, so at
  // most one of the two containers shows. Levels that aren't normal show neither.
  const int cookies = isNormal ? quests.CurrentStep(Quest::DivevidUzaziruvu) : 0;
  const int jar = isNormal && cookies < 1 ? quests.CurrentStep(Quest::VivuzuDedidu) : 0;
  divevidUzaziruvuProgressContainer->SetActive(cookies > 0);
  divevidUzaziruvuProgressText->SetText(std::to_string(cookies) + " / " +
                                        std::to_string(quests.TotalStep(Quest::DivevidUzaziruvu)));
  vivuzuDediduProgressContainer->SetActive(jar > 0);
  // The check keeps step - 1 from falling below 0 in ShowJars; step 1 shows 1 before and 0 after.
  if (jar > 0) ShowJars(jar);
}

void WProgressLoseInfo::ShowJars(int step) {
  vivuzuDediduProgressBeforeText->SetText(std::to_string(step));
  vivuzuDediduProgressAfterText->SetText(std::to_string(step - 1));
  VivuzuDedidu::ShowBoosters(*vivuzuDediduBeforeReward, step);
  VivuzuDedidu::ShowBoosters(*vivuzuDediduAfterReward, step - 1);
}

// --- Going on

void WProgressLoseInfo::OnFrame() {
  // Blocked input is asked about first, so that the key isn't claimed while nothing may happen.
  if (!Core::Instance()->BlockInput() && Input::ClaimEscape()) OnButtonClick("continue");
}

void WProgressLoseInfo::OnButtonClick(std::string_view name) {
  if (name == "continue") SessionAssistant::main->Leave();
}
