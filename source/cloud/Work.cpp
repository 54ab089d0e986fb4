/*
 * Writes to the tree and notes in `news` where that was. WriteFor does so for a player, within
 * limits and rights, and lets OnWrite act on what changed; Write has no such checks.
 */
#include "cloud/Work.h"

#include <nlohmann/json.hpp>

#include "cloud/Limits.h"
#include "cloud/News.h"
#include "cloud/OnWrite.h"
#include "cloud/Refusal.h"
#include "cloud/Rights.h"
#include "cloud/TreePath.h"

namespace {

// Many places in one record are one piece of news: clouds tell each other, and look for whoever listens at each.
void Note(News& news, const Tree::Values& values) {
  constexpr std::size_t many = 50;
  std::map<std::string, std::size_t> counts;
  for (const auto& [path, value] : values) ++counts[TreePath::First(path, 2)];
  for (const auto& [path, value] : values) {
    const std::string record = TreePath::First(path, 2);
    // With 51 paths in one record only the record is noted; 50 are still noted one by one.
    news.written.insert(counts[record] > many ? record : path);
  }
}

}  // namespace

void Work::Write(const Tree::Values& values) const {
  tree.Write(values, now);
  for (const auto& [path, value] : values) news.written.insert(path);
}

void Work::WriteFor(const std::string& player, const Tree::Values& values) const {
  std::size_t count = 0;
  for (const auto& [path, value] : values) count += CountValues(value);
  if (count > Limits::written || values.size() > Limits::places) throw Refusal{413, "these are too many values"};
  Rights::CheckPlaces(player, values);
  // Has to come before the write, so that Tell can compare both states.
  const OnWrite::Nodes before = OnWrite::Find(tree, values);
  Rights::CheckedWrite(player, tree, values, now);
  Note(news, values);
  OnWrite::Tell(*this, player, before, OnWrite::Find(tree, values));
  OnWrite::TellWithin(*this, values);
}
