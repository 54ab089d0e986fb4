#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "cloud/Agenda.h"
#include "cloud/Work.h"

// Work that is due by time: a race that ends, a heart that a neighbour sends. One object for each kind, in
// the file of its topic in functions/, where others then plan it:
//   const DueWork heart("heart", [](const DueWork::Call& call) { ... });
//   heart.Plan(call, neighbour + "/" + player, call.now + 60'000, {{"count", 1}});
// The cloud does it by itself at that time while somebody listens, one after the other between its answers;
// otherwise before the next answer. After weeks in which nobody played all that was missed is done at once, in
// the order of its times; so what repeats itself plans its next time after `now`, not after `due`. What fails leaves
// nothing behind and comes again an hour later.
class DueWork {
 public:
  struct Call : Work {
    const std::string key;
    const nlohmann::json& details;
    const std::int64_t due;  // when it should have been done
  };
  using Run = void (*)(const Call&);

  // The kind is kept in stores: it stays. What always comes within a span after it was planned says so: then it isn't
  // late when a clock that was ahead is put right.
  DueWork(const char* kind, Run run) : DueWork(kind, Agenda::never, run) {}
  DueWork(const char* kind, std::int64_t longest, Run run);

  // One with the same key takes the place of the first.
  void Plan(const Work& work, const std::string& key, std::int64_t time) const;
  void Plan(const Work& work, const std::string& key, std::int64_t time, const nlohmann::json& details) const;
  // Unless it's due earlier anyway.
  void PlanBy(const Work& work, const std::string& key, std::int64_t time, const nlohmann::json& details) const;
  void Cancel(const Work& work, const std::string& key) const;
  std::int64_t TimeOf(const Work& work, const std::string& key) const;  // `Agenda::never` when it isn't planned

  // For the cloud, which does one after the other.
  static void Do(const Work& work, const Agenda::Entry& entry);
  static void PutRight(const Work& work);

 private:
  const std::string kind;
};
