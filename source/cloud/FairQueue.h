#pragma once

#include <array>
#include <chrono>
#include <cstddef>
#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <unordered_map>
#include <utility>

#include "cloud/Limits.h"

// What many ask for at once, done one after the other, so that nobody waits long for who asks for much.
//
// Each job gets little effort at first. What needs more goes on later with what needs more, too, and has ten times as
// much. These groups share the time, so what is quickly done is done soon, whatever else there is. Within a group comes
// first who has taken least time lately, at whichever address others took least: guests cost nothing, and a school is
// one address. What one asker wants is done in its order.
class FairQueue {
 public:
  // May take that effort, in values of the tree. False when it needs more: then it has changed nothing.
  using Job = std::function<bool(std::size_t effort)>;
  void Add(const std::string& asker, const std::string& address, Job job);
  bool IsEmpty() const { return lines.empty(); }
  void DoNext();
  // Jobs for that long, if there are so many.
  void DoSome(std::chrono::milliseconds time);

 private:
  using Clock = std::chrono::steady_clock;
  using Milliseconds = std::chrono::duration<double, std::milli>;
  struct Time {
    Milliseconds taken{};
    Clock::time_point last = Clock::now();
  };
  struct Line {
    std::string address;
    std::deque<Job> jobs;
  };
  static constexpr std::array<std::size_t, 3> efforts{1000, 10'000, Limits::request};
  using Askers = std::set<std::pair<Milliseconds, std::string>>;  // the next one first
  struct Group {
    std::map<std::string, Askers> askers;  // by address
    Milliseconds taken{};
  };

  Milliseconds TakenLately(const std::string& who) const;
  void Take(const std::string& who, Milliseconds time);
  void Enter(std::size_t group, const std::string& asker);
  std::size_t NextGroup();
  std::string NextAsker(Group& group) const;

  std::unordered_map<std::string, Line> lines;  // by asker
  std::array<Group, efforts.size()> groups;
  std::unordered_map<std::string, Time> times;  // of askers and addresses
};
