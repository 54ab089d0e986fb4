/*
 * Moves each asker's line of jobs through groups of rising effort. DoNext picks a group, an
 * address in it and an asker there, then runs the front job of that line. An unfinished job stays
 * in front and is tried again in the next group; after a finished one the line starts over in the
 * first.
 */
#include "cloud/FairQueue.h"

#include <algorithm>

void FairQueue::Add(const std::string& asker, const std::string& address, Job job) {
  const std::string name = address + " " + asker;
  const auto [line, isNew] = lines.try_emplace(name, Line{address, {}});
  line->second.jobs.push_back(std::move(job));
  // A line that exists already has its place in a group; entering it again would give it a second
  // one.
  if (isNew) Enter(0, name);
}

void FairQueue::Enter(std::size_t group, const std::string& name) {
  constexpr std::size_t mostKnown = 100'000;
  auto& [addresses, places, taken] = groups[group];
  if (places.size() >= mostKnown) std::erase_if(places, [](const auto& place) { return place.second.IsEmpty(); });
  const std::string& address = lines[name].address;
  Turns& place = places[address];
  if (place.IsEmpty()) addresses.Wait(address);
  place.Wait(name);
}

std::size_t FairQueue::NextGroup() {
  constexpr std::chrono::milliseconds ahead(10);  // of those that take more
  std::size_t next = groups.size();
  // A later group goes first only when it's more than 10 ms behind: against 30 ms it must have
  // taken less than 20.
  for (std::size_t i = 0; i < groups.size(); ++i)
    if (!groups[i].addresses.IsEmpty() && (next == groups.size() || groups[i].taken + ahead < groups[next].taken))
      next = i;
  // Where nobody waits no time is saved up.
  for (Group& group : groups)
    if (group.addresses.IsEmpty()) group.taken = std::max(group.taken, groups[next].taken);
  return next;
}

void FairQueue::DoNext() {
  const std::size_t number = NextGroup();
  Group& group = groups[number];
  const std::string address = group.addresses.Next();
  const std::string name = group.lines[address].Next();
  Line& line = lines[name];

  const auto start = Clock::now();
  // In the last group a job counts as done whatever it returns, as no larger effort is left.
  const bool isDone = line.jobs.front()(efforts[number]) || number + 1 == efforts.size();
  const std::chrono::duration<double> time = Clock::now() - start;
  // So 4 ms in the third group count as 12.
  group.taken += time * (number + 1);  // the quickest get most
  group.addresses.Take(address, time);
  Turns& place = group.lines[address];
  place.Take(name, time);
  if (!place.IsEmpty()) group.addresses.Wait(address);

  if (!isDone) return Enter(number + 1, name);
  line.jobs.pop_front();
  if (line.jobs.empty())
    lines.erase(name);
  else
    Enter(0, name);
}

void FairQueue::DoSome(std::chrono::milliseconds time) {
  const auto end = Clock::now() + time;
  if (!IsEmpty()) DoNext();
  while (!IsEmpty() && Clock::now() < end && !NextGroup()) DoNext();
}
