/*
 * Keeps a registry from kind to function and writes planned work into the agenda, named by kind,
 * slash and key. When an entry is due, its name leads back to the function, which gets the rest of
 * the name as its key.
 */
#include "cloud/DueWork.h"

#include <map>
#include <nlohmann/json.hpp>

#include "cloud/Refusal.h"

namespace {

struct Kind {
  DueWork::Run run = nullptr;
  std::int64_t longest = Agenda::never;
};
// Inside a function, so that it exists before the first static DueWork registers itself.
std::map<std::string, Kind>& AllDueWork() {
  static std::map<std::string, Kind> all;
  return all;
}

// Without a run when nobody knows it any more.
Kind KindOf(const Agenda::Entry& entry) {
  // Cut at the first slash: "heart/a/b" is key "a/b" of kind "heart", so no kind may contain one.
  const auto found = AllDueWork().find(entry.name.substr(0, entry.name.find('/')));
  return found == AllDueWork().end() ? Kind() : found->second;
}

}  // namespace

DueWork::DueWork(const char* kind, std::int64_t longest, Run run) : kind(kind) { AllDueWork()[kind] = {run, longest}; }

void DueWork::Plan(const Work& work, const std::string& key, std::int64_t time) const { Plan(work, key, time, {}); }

void DueWork::Plan(const Work& work, const std::string& key, std::int64_t time, const nlohmann::json& details) const {
  work.agenda.Set({kind + "/" + key, time, details.dump()});
}

void DueWork::PlanBy(const Work& work, const std::string& key, std::int64_t time, const nlohmann::json& details) const {
  if (TimeOf(work, key) > time) Plan(work, key, time, details);
}

void DueWork::Cancel(const Work& work, const std::string& key) const { work.agenda.Remove(kind + "/" + key); }

std::int64_t DueWork::TimeOf(const Work& work, const std::string& key) const {
  return work.agenda.TimeOf(kind + "/" + key);
}

void DueWork::Do(const Work& work, const Agenda::Entry& entry) {
  const Run run = KindOf(entry).run;
  if (!run) throw Refusal{501, "nobody knows such work"};
  // The parsed details live only until the run returns.
  run({work, entry.name.substr(entry.name.find('/') + 1), nlohmann::json::parse(entry.details), entry.time});
}

// With a longest of 500 and now at 1000, an entry at 9000 moves to 1500.
void DueWork::PutRight(const Work& work) {
  for (const Agenda::Entry& entry : work.agenda.After(work.now))
    if (const std::int64_t longest = KindOf(entry).longest; entry.time - work.now > longest)
      work.agenda.Set({entry.name, work.now + longest, entry.details});
}
