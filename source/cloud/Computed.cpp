#include "cloud/Computed.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "cloud/Tree.h"
#include "cloud/TreePath.h"

namespace {

using Segments = std::vector<std::string_view>;

std::map<std::string, Computed::Run>& AllComputed() {
  static std::map<std::string, Computed::Run> all;
  return all;
}

// What stands for each "*", when the path leads to such a node or into it.
std::optional<std::vector<std::string>> Names(const Segments& path, const Segments& nodes) {
  if (path.size() < nodes.size()) return {};
  std::vector<std::string> names;
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    if (nodes[i] == "*")
      names.emplace_back(path[i]);
    else if (nodes[i] != path[i])
      return {};
  }
  return names;
}

}  // namespace

Computed::Computed(const char* nodes, Run run) { AllComputed()[nodes] = run; }

bool Computed::Call::Wants(std::string_view child) const {
  return wanted.size() == 0 || std::ranges::find(wanted, child) != wanted.end();
}

Computed::Result Computed::Read(const Tree& tree, const std::string& path, std::int64_t now,
                                std::initializer_list<const char*> wanted) {
  const Segments segments = TreePath::Split(path);
  for (const auto& [form, run] : AllComputed()) {
    const Segments nodes = TreePath::Split(form);
    const auto names = Names(segments, nodes);
    if (!names) continue;
    std::string place;
    for (std::size_t i = 0; i < nodes.size(); ++i) place = TreePath::Join(place, segments[i]);
    nlohmann::json::json_pointer below;
    for (std::size_t i = nodes.size(); i < segments.size(); ++i) below /= std::string(segments[i]);
    const Result node = run({tree, place, *names, now, wanted});
    if (!node || below.empty()) return node;
    return node->contains(below) ? node->at(below) : nlohmann::json();
  }
  return {};
}
