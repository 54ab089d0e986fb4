/*
 * Keeps a list of node patterns, each with a function that works out the node's value when it is
 * read. Constructing a Computed adds to the list; Read runs the first pattern that covers the path
 * and cuts the asked part out of its result.
 */
#include "cloud/Computed.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Tree.h"
#include "cloud/TreePath.h"

namespace {

using Segments = std::vector<std::string_view>;

struct Kind {
  // Views into the constructor's text, which must outlive the list.
  Segments nodes;
  Computed::Run run;
};
std::vector<Kind>& AllKinds() {
  // Built on first use, so static Computed objects in other files can register in any order.
  static std::vector<Kind> all;
  return all;
}

}  // namespace

Computed::Computed(const char* nodes, Run run) { AllKinds().push_back({TreePath::Split(nodes), run}); }

bool Computed::Call::Wants(std::string_view child) const {
  return wanted.size() == 0 || std::ranges::find(wanted, child) != wanted.end();
}

Computed::Result Computed::Read(const Tree& tree, const std::string& path, std::int64_t now,
                                std::initializer_list<const char*> wanted) {
  const Segments segments = TreePath::Split(path);
  for (const auto& [nodes, run] : AllKinds()) {
    if (segments.size() < nodes.size() || !TreePath::IsOnWay(segments, nodes)) continue;
    std::string place;
    std::vector<std::string> names;
    for (std::size_t i = 0; i < nodes.size(); ++i) {
      place = TreePath::Join(place, segments[i]);
      if (nodes[i] == "*") names.emplace_back(segments[i]);
    }
    nlohmann::json::json_pointer below;
    for (std::size_t i = nodes.size(); i < segments.size(); ++i) below /= std::string(segments[i]);
    const Result node = run({tree, place, names, now, wanted});
    if (!node || below.empty()) return node;
    // Null says that the computed node lacks this part; an empty Result, that nothing was
    // computed.
    return node->contains(below) ? node->at(below) : nlohmann::json();
  }
  return {};
}

bool Computed::AreBelow(const std::string& path) {
  const Segments segments = TreePath::Split(path);
  return std::ranges::any_of(AllKinds(), [&](const Kind& kind) {
    // Strictly shorter: a computed node isn't below itself.
    return segments.size() < kind.nodes.size() && TreePath::IsOnWay(segments, kind.nodes);
  });
}
