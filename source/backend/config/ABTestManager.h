#pragma once

#include <map>
#include <string>
#include <string_view>

// Values by which the cloud tries out variants of the game. A key keeps its first value.
class ABTestManager {
 public:
  int GetValue(std::string_view key, int otherwise) const;
  void SetValue(std::string_view key, std::string value);

 private:
  std::map<std::string, std::string, std::less<>> values;
};

ABTestManager& ABTests();
