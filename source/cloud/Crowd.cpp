#include "cloud/Crowd.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "cloud/OnWrite.h"
#include "cloud/TreePath.h"

Crowd::Crowd(const char* nodes, std::size_t most, std::vector<std::string> fields, Judge judge)
    : most(most), fields(std::move(fields)), judge(judge) {
  OnWrite::AnywhereIn(nodes, [this](const Work& work, const std::string& node) { Limit(work, node); });
}

void Crowd::Limit(const Work& work, const std::string& node) const {
  std::map<int, std::vector<std::pair<std::int64_t, std::string>>> kinds;
  nlohmann::json left = work.tree.ReadFields(node, fields);
  for (const auto& [name, child] : left.items())
    if (const auto place = judge(name, child)) kinds[place->first].emplace_back(place->second, name);
  Tree::Values removed;
  for (auto& [kind, ages] : kinds) {
    if (ages.size() <= most) continue;
    std::ranges::sort(ages);
    ages.resize(ages.size() - most);
    for (const auto& [time, name] : ages) {
      left.erase(name);
      removed[TreePath::Join(node, name)] = nullptr;
    }
  }
  if (removed.size() <= most) return work.Write(removed);
  // What is left is less to write than what goes.
  for (auto& [name, child] : left.items()) child = work.tree.ReadStored(TreePath::Join(node, name));
  work.Write({{node, left}});
}
