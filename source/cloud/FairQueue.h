#pragma once

#include <array>
#include <chrono>
#include <cstddef>
#include <deque>
#include <functional>
#include <string>
#include <unordered_map>

#include "cloud/Limits.h"
#include "cloud/Turns.h"

// What many ask for at once, done one after the other, so that nobody waits long for those who ask for much.
//
// Each job gets little effort at first. What needs more is done later, among others that need more, too. These groups
// share the time, so what is quickly done is done soon, whatever else there is. Within a group addresses take turns,
// and so do those at one address: guests cost nothing, and a school is one address. What one asker wants is done in its
// order.
class FairQueue {
 public:
  // May take that effort, in values of the tree. False when it needs more: then it has changed nothing.
  using Job = std::function<bool(std::size_t effort)>;
  void Add(const std::string& asker, const std::string& address, Job job);
  bool IsEmpty() const { return lines.empty(); }
  void DoNext();
  // Jobs for about that long, if there are so many. What takes more comes only first, so that others' answers go out
  // before it.
  void DoSome(std::chrono::milliseconds time);

 private:
  using Clock = std::chrono::steady_clock;
  struct Line {
    std::string address;
    std::deque<Job> jobs;
  };
  static constexpr std::array<std::size_t, 3> efforts{1000, 5000, Limits::request};
  struct Group {
    Turns addresses;
    std::unordered_map<std::string, Turns> lines;  // by address
    std::chrono::duration<double> taken{};
  };

  void Enter(std::size_t group, const std::string& name);
  std::size_t NextGroup();

  std::unordered_map<std::string, Line> lines;  // by address and asker
  std::array<Group, efforts.size()> groups;
};
