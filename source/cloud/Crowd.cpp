#include "cloud/Crowd.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <tuple>

#include "cloud/DueWork.h"
#include "cloud/Limits.h"
#include "cloud/OnWrite.h"
#include "cloud/TreePath.h"

namespace {

const DueWork thinOutSoon("full crowd", [](const DueWork::Call& call) { Crowd::Remove(call, call.key); });
// As older clouds have planned it.
const DueWork thinOut("crowd", [](const DueWork::Call& call) { Crowd::Remove(call, call.key); });

std::vector<const Crowd*>& AllCrowds() {
  static std::vector<const Crowd*> all;
  return all;
}

// The names of what each has sent, by time.
using Senders = std::map<std::string, std::vector<std::pair<std::int64_t, std::string>>>;

std::size_t CountSent(const Senders& senders) {
  std::size_t count = 0;
  for (const auto& [sender, sent] : senders) count += sent.size();
  return count;
}

Senders WithOneStranger(Senders senders, const std::set<std::string>& known) {
  Senders all;
  for (auto& [sender, sent] : senders) {
    auto& ofSender = all[known.contains(sender) ? sender : ""];
    ofSender.insert(ofSender.end(), sent.begin(), sent.end());
  }
  return all;
}

std::vector<std::string> Surplus(Senders senders, std::size_t most) {
  std::set<std::tuple<std::size_t, std::int64_t, std::string>> order;  // who gives way comes last
  const auto enter = [&](const std::string& sender) {
    if (const auto& sent = senders[sender]; !sent.empty()) order.emplace(sent.size(), -sent.back().first, sender);
  };
  for (auto& [sender, sent] : senders) {
    std::ranges::sort(sent, std::greater());
    enter(sender);
  }
  std::vector<std::string> surplus;
  for (std::size_t count = CountSent(senders); count > most; --count) {
    const std::string sender = std::get<std::string>(order.extract(std::prev(order.end())).value());
    surplus.push_back(senders[sender].back().second);
    senders[sender].pop_back();
    enter(sender);
  }
  return surplus;
}

}  // namespace

Crowd::Crowd(const char* nodes, std::size_t most, std::vector<std::string> fields, Judge judge, Known known)
    : nodes(nodes), most(most), fields(std::move(fields)), judge(judge), known(known) {
  AllCrowds().push_back(this);
  OnWrite::AnywhereIn(
      nodes, [this](const Work& work, const std::string& node) { Limit(work, node); },
      [](const Work& work, const std::string& node) { thinOutSoon.Plan(work, node, work.now); });
}

void Crowd::Limit(const Work& work, const std::string& node) const {
  constexpr std::size_t little = 200;  // in values; what games and friends put there takes less
  const nlohmann::json all = work.tree.ReadFields(node, fields, little);
  if (all.is_null()) return thinOutSoon.Plan(work, node, work.now);
  ThinOut(work, node, all);
}

void Crowd::Remove(const Work& work, const std::string& node) {
  const auto crowd =
      std::ranges::find_if(AllCrowds(), [&](const Crowd* each) { return TreePath::Fits(node, each->nodes, ""); });
  if (crowd == AllCrowds().end()) return;
  const Tree::Limit enough(work.tree, 3 * Limits::request);
  const nlohmann::json all = work.tree.ReadFields(node, (*crowd)->fields);
  if (!all.is_null()) return (*crowd)->ThinOut(work, node, all);
  // What older clouds let in may be too much even to be looked through: some goes at a time until it isn't.
  constexpr std::int64_t pause = 10;  // or nobody else could write much meanwhile
  constexpr int times = 10;           // to look takes longer
  for (int i = 0; i < times; ++i) work.tree.RemoveSome(node);
  thinOutSoon.Plan(work, node, work.now + pause);
}

void Crowd::ThinOut(const Work& work, const std::string& node, const nlohmann::json& all) const {
  const Tree::Limit enough(work.tree, 3 * Limits::request);  // who adds to it can't help how much there was
  std::map<int, Senders> kinds;
  std::vector<std::string> surplus;
  for (const auto& [name, child] : all.items())
    if (child == false)
      surplus.push_back(name);
    else if (const auto place = judge(name, child))
      kinds[place->kind][place->sender].emplace_back(place->time, name);
  for (auto& [kind, senders] : kinds) {
    if (known && CountSent(senders) > most) senders = WithOneStranger(std::move(senders), known(work.tree, node));
    std::ranges::move(Surplus(std::move(senders), most), std::back_inserter(surplus));
  }
  const std::size_t atOnce = std::max<std::size_t>(500, all.size() / 10);  // players wait meanwhile, also for the look
  if (surplus.size() > atOnce) {
    surplus.resize(atOnce);
    thinOutSoon.Plan(work, node, work.now);
  }
  Tree::Values removed;
  for (const std::string& name : surplus) removed[TreePath::Join(node, name)] = nullptr;
  work.Write(removed);
}
