#include "cloud/FairQueue.h"

#include <algorithm>
#include <cmath>

void FairQueue::Add(const std::string& asker, const std::string& address, Job job) {
  const auto [line, isNew] = lines.try_emplace(asker, Line{"from " + address, {}});
  line->second.jobs.push_back(std::move(job));
  if (isNew) Enter(0, asker);
}

// --- Time

FairQueue::Milliseconds FairQueue::TakenLately(const std::string& who) const {
  constexpr std::chrono::duration<double> half(10);
  const auto found = times.find(who);
  if (found == times.end()) return {};
  return found->second.taken * std::exp2(-((Clock::now() - found->second.last) / half));
}

void FairQueue::Take(const std::string& who, Milliseconds time) {
  constexpr std::size_t mostKnown = 100'000;
  if (times.size() >= mostKnown) times.clear();
  times[who] = {TakenLately(who) + time, Clock::now()};
}

// --- Order

// Whoever took much lately lets others go first, but not for ever; the longer, the more it is that they want now.
void FairQueue::Enter(std::size_t group, const std::string& asker) {
  const Milliseconds behind = TakenLately(asker) * (efforts[group] / efforts[0]);
  groups[group].askers[lines[asker].address].emplace(Clock::now().time_since_epoch() + behind, asker);
}

std::size_t FairQueue::NextGroup() {
  constexpr Milliseconds ahead(10);  // of those that take more
  std::size_t next = groups.size();
  for (std::size_t i = 0; i < groups.size(); ++i)
    if (!groups[i].askers.empty() && (next == groups.size() || groups[i].taken + ahead < groups[next].taken)) next = i;
  // Where nobody waits no time is saved up.
  for (Group& group : groups)
    if (group.askers.empty()) group.taken = std::max(group.taken, groups[next].taken);
  return next;
}

std::string FairQueue::NextAsker(Group& group) const {
  const auto next = std::ranges::min_element(group.askers, {}, [this](const auto& address) {
    return address.second.begin()->first + TakenLately(address.first);
  });
  const std::string asker = next->second.begin()->second;
  next->second.erase(next->second.begin());
  if (next->second.empty()) group.askers.erase(next);
  return asker;
}

void FairQueue::DoNext() {
  const std::size_t group = NextGroup();
  const std::string asker = NextAsker(groups[group]);
  Line& line = lines[asker];
  const auto start = Clock::now();
  const bool isDone = line.jobs.front()(efforts[group]) || group + 1 == efforts.size();
  const Milliseconds time = Clock::now() - start;
  groups[group].taken += time * (group + 1);  // the quickest get most
  Take(asker, time);
  Take(line.address, time);
  if (!isDone) return Enter(group + 1, asker);
  line.jobs.pop_front();
  if (line.jobs.empty())
    lines.erase(asker);
  else
    Enter(0, asker);
}

void FairQueue::DoSome(std::chrono::milliseconds time) {
  for (const auto end = Clock::now() + time; !IsEmpty() && Clock::now() < end;) DoNext();
}
