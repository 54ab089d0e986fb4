/*
 * Records how attempts at levels ended and exports them as a table. NoteAttempt gathers the
 * numbers of the current session, and UpdateTestingData adds them under the level and writes the
 * file. SaveTestingData turns the same table into rows. Both go through Load first, so the results
 * of earlier runs are included.
 */
#include "developer/TestingManager.h"

#include <utility>
#include <vector>

#include "board/GameStatus.h"
#include "board/SessionInfo.h"
#include "developer/Tester.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/OrderedMap.h"
#include "engine/Vault.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "session/rules/LevelRule.h"
#include "shell/Settings.h"
#include "shell/windows/WindowManager.h"

namespace {

using Attempts = std::vector<TestingManager::LevelTestingData>;

struct Table {
  OrderedMap<int, Attempts> levels;
  bool wasRead = false;
};
RunState<Table> table;

std::string File() { return Files::Data() + "/leveltesting.dat"; }

// A damaged file is put aside, so that what can still be read in it isn't written over.
void Load() {
  // Marked as read before the attempt, so a missing or damaged file isn't tried again; the table
  // then starts empty.
  if (std::exchange(table->wasRead, true)) return;
  const auto json = Files::Read(File());
  if (!json) return;
  // Read into a map of its own, so that a failure halfway leaves nothing in the table.
  OrderedMap<int, Attempts> levels;
  if (const std::string error = Json::Read(*json, levels); error.empty()) {
    table->levels = std::move(levels);
  } else {
    Log::Error("[TestingManager] The results can't be read: " + error);
    Files::Rename(File(), File() + ".damaged");
  }
}

}  // namespace

void TestingManager::LevelTestingData::Describe(Fields& f) {
  f("moveLeft", moveLeft)("goalLeft", goalLeft)("boosterCreated", boosterCreated)("complete", complete);
}

// Needs both the cheat setting and a tester called by the right word on a test device.
bool TestingManager::TESTING_BUILD() { return Settings::Get().cheatActivate && Tester::IsCalled("tester.levels"); }

void TestingManager::UpdateTestingData(int level, const LevelTestingData& attempt) {
  // Without this the write below would replace the earlier results with this one attempt.
  Load();
  table->levels[level].push_back(attempt);
  // The whole table is written after each attempt, so a crash later on loses none of them.
  Files::Write(File(), Json::Write(table->levels));
}

void TestingManager::NoteAttempt(bool isWon) {
  using enum Status;
  const GameStatus::Counts& counts = GameStatus::Instance().CurrentSessionStatus();
  // Must be called while the session and its rule still exist; both are used unasked.
  const SessionInfo& session = *SessionInfo::current;
  UpdateTestingData(SaveManager::publicData().currentLevelPlayed + 1,
                    {.moveLeft = session.moveLeftBeforeBonus,
                     .goalLeft = session.rule->GetGoalLeft(),
                     .boosterCreated = counts[generate_drill] + counts[generate_bomb] + counts[generate_battery],
                     .complete = isWon});
}

void TestingManager::WinLevel() {
  // Comes before the count goes up, because NoteAttempt adds 1 itself: with 4 levels won, the
  // attempt belongs to level 5.
  NoteAttempt(true);
  int& won = SaveManager::publicData().currentLevelPlayed;
  ++won;
  SaveManager::SaveGame();
  Windows().ShowWindow("Decor/WHeadStartBooster");
}

void TestingManager::SaveTestingData() {
  Load();
  std::string csv = "Level,Attempt,Moves Left,Goal Left,Booster Created,Complete\n";
  // The level stands only in the first of its rows: two attempts at level 7 begin with "7,1," and
  // ",2,".
  for (const auto& [level, attempts] : table->levels)
    for (std::size_t i = 0; i < attempts.size(); ++i)
      csv += (i == 0 ? std::to_string(level) : "") + "," + std::to_string(i + 1) + "," +
             std::to_string(attempts[i].moveLeft) + "," + attempts[i].goalLeft + "," +
             std::to_string(attempts[i].boosterCreated) + "," + (attempts[i].complete ? "True" : "False") + "\n";
  // The time in the name keeps exports apart. The content is Base64 and has to be decoded before a
  // spreadsheet can read it.
  Files::Write(Files::Data() + "/Data-" + std::to_string(outside->now().UnixMilliseconds()) + ".csv",
               Vault::ToBase64(csv));
}
