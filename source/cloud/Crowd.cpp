#include "cloud/Crowd.h"

#include <algorithm>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"
#include "cloud/Limits.h"
#include "cloud/OnWrite.h"
#include "cloud/TreePath.h"

namespace {

// What older clouds let in may be too much even to be looked through: some goes at a time until it isn't.
const DueWork thinOut("crowd", [](const DueWork::Call& call) {
  constexpr std::int64_t pause = 10;  // or nobody else could write much meanwhile
  constexpr int many = 40;            // before it's looked through again, which takes longer
  const int done = call.details["done"].get<int>() + 1;
  const std::string next = call.tree.RemoveSome(call.key, call.details["from"]);
  if (next.empty() || (done % many == 0 && !call.tree.ReadFields(call.key, {}).is_null())) return;
  thinOut.Plan(call, call.key, call.now + pause, {{"from", next}, {"done", done}});
});

// The names of what each has sent, by time.
using Senders = std::map<std::string, std::vector<std::pair<std::int64_t, std::string>>>;

std::vector<std::string> Surplus(Senders senders, std::size_t most) {
  std::size_t count = 0;
  for (auto& [sender, sent] : senders) {
    std::ranges::sort(sent, std::greater());
    count += sent.size();
  }
  std::vector<std::string> surplus;
  for (; count > most; --count) {
    auto& sent = std::ranges::max_element(senders, {}, [](const auto& each) {
                   return std::pair(each.second.size(), -each.second.back().first);
                 })->second;
    surplus.push_back(sent.back().second);
    sent.pop_back();
  }
  return surplus;
}

}  // namespace

Crowd::Crowd(const char* nodes, std::size_t most, std::vector<std::string> fields, Judge judge)
    : most(most), fields(std::move(fields)), judge(judge) {
  OnWrite::AnywhereIn(nodes, [this](const Work& work, const std::string& node) { Limit(work, node); });
}

void Crowd::Limit(const Work& work, const std::string& node) const {
  const Tree::Limit enough(work.tree, 3 * Limits::request);  // who adds to it can't help how much there was
  nlohmann::json left = work.tree.ReadFields(node, fields);
  if (left.is_null()) return thinOut.Plan(work, node, work.now, {{"from", ""}, {"done", 0}});
  std::map<int, Senders> kinds;
  for (const auto& [name, child] : left.items())
    if (const auto place = judge(name, child)) kinds[place->kind][place->sender].emplace_back(place->time, name);
  Tree::Values removed;
  for (auto& [kind, senders] : kinds)
    for (const std::string& name : Surplus(std::move(senders), most)) {
      left.erase(name);
      removed[TreePath::Join(node, name)] = nullptr;
    }
  if (removed.size() <= most) return work.Write(removed);
  // What is left is less to write than what goes.
  for (auto& [name, child] : left.items()) child = work.tree.ReadStored(TreePath::Join(node, name));
  work.Write({{node, left}});
}
