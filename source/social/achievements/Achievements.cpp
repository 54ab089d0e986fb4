/*
 * Loads the table of achievements when it is built and finds rows by index or by name. The
 * pointers given out lead into that table, so they last no longer than it does.
 */
#include "social/achievements/Achievements.h"

#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/RunState.h"
#include "foundation/DataTable.h"

void AchievementsRow::Describe(Fields& f) {
  f("TextureName", TextureName)("Target", Target)("Reward", Reward)("Description", Description);
}

const Achievements& Achievements::Instance() { return OneARun<Achievements>(); }
Achievements::Achievements() { DataTable::Load("DecorScene/data/achievements", rows); }

const AchievementsRow* Achievements::GetRow(int index) const {
  // Checked before the cast, which would turn a negative index into a huge one.
  if (index >= 0 && index < static_cast<int>(rows.size())) return &rows[static_cast<std::size_t>(index)];
  Log::Error("[Achievements] There is no row " + std::to_string(index));
  return nullptr;
}

// Names count from 1 and indexes from 0: "row1" is rows[0].
const AchievementsRow* Achievements::GetRow(std::string_view name) const {
  for (std::size_t i = 0; i < rows.size(); ++i)
    if (name == "row" + std::to_string(i + 1)) return &rows[i];
  Log::Error("[Achievements] There is no " + std::string(name));
  return nullptr;
}
