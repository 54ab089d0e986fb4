/*
 * Stores the results of levels as XML attributes and answers questions about them from the map of
 * sessions.
 */
#include "spare/User.h"

#include "engine/Xml.h"

namespace {

// Writing and reading share this table, so the names can't drift apart. A renamed attribute would
// make data written before unreadable.
constexpr std::pair<const char*, int User::LevelStatistic::*> attributes[] = {
    {"score", &User::LevelStatistic::bestScore},          {"total", &User::LevelStatistic::totalCount},
    {"successed", &User::LevelStatistic::successedCount}, {"failed", &User::LevelStatistic::failedCount},
    {"escaped", &User::LevelStatistic::escapedCount},
};

}  // namespace

void User::LevelStatistic::Serialize(XmlElement xml) const {
  for (const auto& [attribute, member] : attributes) xml.Set(attribute, this->*member);
}

User::LevelStatistic User::LevelStatistic::Deserialize(XmlElement xml) {
  LevelStatistic statistic;
  for (const auto& [attribute, member] : attributes) statistic.*member = xml.Get<int>(attribute);
  return statistic;
}

int User::level() const {
  // Goes from the highest number down and skips levels without a score: with scores in 1, 2 and 5
  // and a lost game in 6, the answer is 6.
  for (auto last = sessions.rbegin(); last != sessions.rend(); ++last)
    if (last->second.complete()) return last->first + 1;
  return 1;
}

int User::GetScore(int levelNumber) const {
  // A plain search, so that asking for a level never adds an entry for it.
  const auto found = sessions.find(levelNumber);
  return found == sessions.end() ? 0 : found->second.bestScore;
}
