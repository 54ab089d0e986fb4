#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// All that the game reports to the outside: to analytics, attribution and the loyalty programme. No
// such service is connected, so this log is where reports end, for tests and for developers.
namespace ReportLog {

using Data = std::map<std::string, std::string>;

struct Report {
  std::string service;  // "analytics", "attribution", "backend", "loyalty" or "brand"
  std::string name;
  Data data;  // for the backend as JSON values, so that numbers stay numbers
};

void Add(std::string_view service, std::string_view name, const Data& data = {});
// The latest ones of this run, oldest first.
const std::vector<Report>& All();
// How often that name was reported to that service.
int Count(std::string_view service, std::string_view name);

}  // namespace ReportLog
