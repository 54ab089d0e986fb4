#include "cloud/DueWork.h"

#include <map>
#include <nlohmann/json.hpp>

#include "cloud/Refusal.h"

namespace {
std::map<std::string, DueWork::Run>& AllDueWork() {
  static std::map<std::string, DueWork::Run> all;
  return all;
}
}  // namespace

DueWork::DueWork(const char* kind, Run run) : kind(kind) { AllDueWork()[kind] = run; }

void DueWork::Plan(const Work& work, const std::string& key, std::int64_t time) const { Plan(work, key, time, {}); }

void DueWork::Plan(const Work& work, const std::string& key, std::int64_t time, const nlohmann::json& details) const {
  work.agenda.Set({kind + "/" + key, time, details.dump()});
}

void DueWork::Cancel(const Work& work, const std::string& key) const { work.agenda.Remove(kind + "/" + key); }

void DueWork::Do(const Work& work, const Agenda::Entry& entry) {
  const std::size_t end = entry.name.find('/');
  const auto found = AllDueWork().find(entry.name.substr(0, end));
  if (found == AllDueWork().end()) throw Refusal{501, "nobody knows such work"};
  found->second({work, entry.name.substr(end + 1), nlohmann::json::parse(entry.details), entry.time});
}
