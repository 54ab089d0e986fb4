/*
 * Collects all reports in one list and mentions each in the debug log; All and Count read that
 * same list, so a report that was dropped no longer counts.
 */
#include "services/ReportLog.h"

#include <algorithm>

#include "engine/Log.h"
#include "engine/RunState.h"

namespace ReportLog {
namespace {

constexpr std::size_t most = 2000;
RunState<std::vector<Report>> reports;

}  // namespace

void Add(std::string_view service, std::string_view name, const Data& data) {
  Log::Debug("[ReportLog] " + std::string(service) + ": " + std::string(name));
  // A full list loses its oldest 1000 at once, so the rest has to move up only once in a thousand
  // reports.
  if (reports->size() == most) reports->erase(reports->begin(), reports->begin() + most / 2);
  reports->push_back({std::string(service), std::string(name), data});
}

const std::vector<Report>& All() { return *reports; }

int Count(std::string_view service, std::string_view name) {
  return static_cast<int>(std::count_if(reports->begin(), reports->end(), [&](const Report& report) {
    return report.service == service && report.name == name;
  }));
}

}  // namespace ReportLog
