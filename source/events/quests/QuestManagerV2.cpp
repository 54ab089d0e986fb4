/*
 * Runs two weekday quests from one table of rules. A level's result is first only noted in the
 * saved questStatus, which both quests share; UpdateStep later turns it into a step up or down and
 * sets it back to 0. Steps count while the quest's gate is open and its reset date lies ahead, and
 * the step tells which row of rewards applies. The home visit calls UpdateStep for both quests,
 * and the one that isn't active is passed over.
 */
#include "events/quests/QuestManagerV2.h"

#include <algorithm>
#include <array>
#include <utility>

#include "events/RemoteEventManager.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/Settings.h"

namespace {

using QuestType = QuestManagerV2::QuestType;

// The two member pointers tell where a quest's progress lies in the player's record, so that the
// same code reads and writes either quest as `player.*step`.
struct QuestRules {
  RemoteEvent event;
  std::array<Weekday, 2> days;
  int levelToUnlock;
  int PrivateData::* step;
  DateTime PrivateData::* resetDate;
  std::string reportName;
  std::vector<std::vector<std::string>> rewards;  // by step
};

// The enum's value is the index into the table, so the rows must stand in the order of QuestType.
// A new type needs a row here and an entry in `all`.
const QuestRules& Of(QuestType type) {
  static const std::array<QuestRules, 2> quests{{
      {RemoteEvent::VivuzuDedidu,
       {Monday, Tuesday},
       100,
       &PrivateData::vivuzuDediduStep,
       &PrivateData::vivuzuDediduResetDate,
       "booster_jars",
       {{"bomb:1"},
        {"bomb:1", "drill:1"},
        {"bomb:1", "drill:1"},
        {"bomb:1", "drill:1", "moves:1"},
        {"bomb:1", "drill:1", "moves:1"},
        {"bomb:2", "drill:1", "moves:1"},
        {"bomb:2", "drill:1", "moves:1"},
        {"bomb:2", "drill:1", "moves:2"},
        {"bomb:2", "drill:1", "moves:2"},
        {"bomb:2", "drill:1", "moves:3"}}},
      {RemoteEvent::DivevidUzaziruvu,
       {Wednesday, Thursday},
       50,
       &PrivateData::divevidUzaziruvuStep,
       &PrivateData::divevidUzaziruvuResetDate,
       "cookie_rush",
       {{"battery:1"}, {"battery:1", "bomb:1"}, {"battery:1", "bomb:1", "moves:3"}}},
  }};
  return quests[static_cast<std::size_t>(type)];
}

constexpr std::array all{QuestType::VivuzuDedidu, QuestType::DivevidUzaziruvu};

// Boards that are played without the game have no events.
EventGate GateOf(const QuestRules& quest) {
  const Core* core = Core::Instance();
  if (!core || !core->remoteEventManager) return EventGate::Shut;
  const int today = outside->now().DayOfWeek();
  // While the server's time isn't known, no day counts as the quest's own.
  const bool isItsDay = outside->isServerTimeKnown() && std::ranges::find(quest.days, today) != quest.days.end();
  return core->remoteEventManager->GateOf(quest.event, quest.levelToUnlock, isItsDay);
}

// The player's step doesn't count any more. Developers keep theirs: a quest that they force has no last day.
bool IsOfLastWeek(const QuestRules& quest) {
  // A date that was never set doesn't count as past: the step is kept then, and CheckResetStep
  // gives it its first date. A date equal to now is already past.
  const DateTime reset = SaveManager::privateData().*quest.resetDate;
  return !reset.IsUnset() && reset <= outside->now() && !Settings::Get().cheatActivate;
}

}  // namespace

// --- Asking

bool QuestManagerV2::IsQuestAvailable(QuestType quest) const { return GateOf(Of(quest)) != EventGate::Shut; }
bool QuestManagerV2::IsActive(QuestType quest) const { return GateOf(Of(quest)) == EventGate::Open; }

// The first available quest in the order of `all` wins. Available is enough here, so a player who
// is still below the level gets it, too.
std::optional<QuestType> QuestManagerV2::CurrentQuestType() const {
  const auto found = std::ranges::find_if(all, [this](QuestType quest) { return IsQuestAvailable(quest); });
  return found == all.end() ? std::nullopt : std::optional(*found);
}

int QuestManagerV2::LevelToUnlock(QuestType quest) { return Of(quest).levelToUnlock; }

DateTime QuestManagerV2::EndDate(QuestType quest) {
  // The goal is the weekday after the last day, and the remainder by 7 counts the days until then.
  // For the jars that is Wednesday: on Monday (2 + 7) % 7 gives 2 days, on Tuesday 1, and on
  // Thursday (-1 + 7) % 7 gives 6, which is next week's end.
  const int goal = Of(quest).days.back() + 1;
  return Days::Today().AddDays((goal - Days::Today().DayOfWeek() + 7) % 7);
}

const std::vector<std::vector<std::string>>& QuestManagerV2::Rewards(QuestType quest) { return Of(quest).rewards; }

// Only reads: an outdated step shows as 0 here, but stays in the record until CheckResetStep
// clears it. The clamp keeps a saved step within the rows of rewards.
int QuestManagerV2::CurrentStep(QuestType quest) const {
  return IsActive(quest) && !IsOfLastWeek(Of(quest))
             ? std::clamp(SaveManager::privateData().*Of(quest).step, 0, TotalStep(quest))
             : 0;
}

// --- Moving on

void QuestManagerV2::UpdateQuestStatus(int value) {
  PrivateData& player = SaveManager::privateData();
  // Without an active quest the result is dropped, not kept for a later one.
  if (value == player.questStatus || std::ranges::none_of(all, [this](QuestType quest) { return IsActive(quest); }))
    return;
  player.questStatus = value;
  SaveManager::SaveGame();
}

// Steps of last week are gone. They go in one write with the date, so that another device doesn't meet half of it.
void QuestManagerV2::CheckResetStep(QuestType type) {
  PrivateData& player = SaveManager::privateData();
  int& step = player.*Of(type).step;
  DateTime& reset = player.*Of(type).resetDate;
  // A past date clears the step and sets a new date, an unset date only gets its first one, and a
  // date still ahead leaves everything as it is.
  if (IsOfLastWeek(Of(type)))
    step = 0;
  else if (!reset.IsUnset())
    return;
  reset = EndDate(type);
  SaveManager::SaveGame();
}

void QuestManagerV2::UpdateStep(QuestType type) {
  if (!IsActive(type)) return;
  const SaveManager::Together together;
  // This must come before the step is read: the first win of a new week then leads from 0 to 1 and
  // doesn't build on last week's step.
  CheckResetStep(type);
  PrivateData& player = SaveManager::privateData();
  const int result = player.questStatus;
  if (result != 1 && result != 2) return;
  const bool isWon = result == 1, losesAll = type == QuestType::DivevidUzaziruvu;
  int& step = player.*Of(type).step;
  // With 10 shelves a win on step 10 stays there and a loss leads to 9, while a loss with 3
  // cookies leads to 0.
  const int before = std::exchange(step, isWon      ? std::min(step + 1, TotalStep(type))
                                         : losesAll ? 0
                                                    : std::max(step - 1, 0));
  // Cleared even if the step stays the same, or the next call would count the same level again.
  UpdateQuestStatus(0);
  if (step == before) return;
  SaveManager::SaveGame();
  LoyaltyFunctions::TrackAction("RANK_CHANGED", {{"name", Of(type).reportName},
                                                 {"number", std::to_string(step)},
                                                 {"coins", "0"},
                                                 {"change", std::to_string(step - before)}});
}

void QuestManagerV2::ForceSetActivation(QuestType quest, bool isActive) {
  auto& data = RemoteEvents().remoteEventData;
  if (data) data->switches[Of(quest).event].isOn = isActive;
}

static void OnHomeVisit() {
  for (const QuestType quest : all) QuestManagerV2::Instance().UpdateStep(quest);
}
static const Feature questsFeature("quests", {.onHomeVisit = &OnHomeVisit});
