/*
 * Removes nodes of the tree bit by bit, as work that is due at a time. Each run takes away some of
 * a node and, while RemoveSome names a place to go on from, plans the next run with that place in
 * its details.
 */
#include "cloud/Forget.h"

#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"

namespace {

const DueWork forgetNode("forget", [](const DueWork::Call& call) {
  constexpr std::int64_t pause = 10;  // or nobody else could write much meanwhile
  // The first run finds no text in its details and starts with an empty one.
  const std::string next = call.tree.RemoveSome(call.key, call.details.is_string() ? call.details : "");
  if (!next.empty()) forgetNode.Plan(call, call.key, call.now + pause, next);
});

// As older clouds have planned it.
const DueWork shares("shares", [](const DueWork::Call& call) { Forget::At(call, "shares/" + call.key, call.now); });
const DueWork tournament("old tournament",
                         [](const DueWork::Call& call) { Forget::At(call, "tournament/" + call.key, call.now); });

}  // namespace

void Forget::At(const Work& work, const std::string& node, std::int64_t time) { forgetNode.Plan(work, node, time); }

void Forget::Old(const Work& work, const std::string& node) { forgetNode.PlanBy(work, node, InAWeek(work), {}); }

std::int64_t Forget::InAWeek(const Work& work) { return work.now + 7 * std::int64_t{86'400'000}; }
