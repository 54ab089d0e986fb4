/*
 * Gathers the kinds of reaction and builds a new sorted set of them on request. AddKind only
 * stores a name and a maker; GetReactions makes one of each and drops those that don't suit.
 */
#include "board/Reaction.h"

#include <algorithm>

namespace {

struct Kind {
  std::string name;
  std::function<std::unique_ptr<Reaction>()> make;
};
std::vector<Kind>& Kinds() {
  // Made at the first call, so that static ReactionKind objects in other source files can register
  // in whatever order they are set up.
  static std::vector<Kind> kinds;
  return kinds;
}

}  // namespace

void Reaction::AddKind(std::string_view name, std::function<std::unique_ptr<Reaction>()> make) {
  Kinds().push_back({std::string(name), std::move(make)});
}

std::vector<std::unique_ptr<Reaction>> Reaction::GetReactions() {
  std::vector<std::unique_ptr<Reaction>> reactions;
  for (const Kind& kind : Kinds()) {
    std::unique_ptr<Reaction> reaction = kind.make();
    // Set before IsSuitable is asked and before the sort, which needs it.
    reaction->name = kind.name;
    if (reaction->IsSuitable()) reactions.push_back(std::move(reaction));
  }
  // Equal ones by name, so that the order never depends on the linker.
  std::sort(reactions.begin(), reactions.end(), [](const auto& a, const auto& b) {
    // A priority of -100 runs before 0.
    return a->GetPriority() != b->GetPriority() ? a->GetPriority() < b->GetPriority() : a->name < b->name;
  });
  return reactions;
}
