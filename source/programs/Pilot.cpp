#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/Files.h"
#include "engine/Setup.h"
#include "pilot/Journey.h"
#include "programs/Usage.h"

// Plays journeys, each from a fresh start, and stops at the first that fails. Settings hold for all of them. They read
// English, whatever the machine's language.
int main(int count, char** arguments) {
  constexpr const char* usage =
      "pilot JOURNEY... [SETTING=VALUE...]   (they lie in tests/journeys/ and assets/settings.txt)";
  if (Usage::IsAskedFor(count, arguments)) return Usage::Tell(usage);
  std::vector<std::string> files;
  for (int i = 1; i < count; ++i)
    if (const std::string argument = arguments[i]; argument.find('=') == std::string::npos)
      files.push_back(argument);
    else if (const std::string fault = Setup::TakeArgument(argument); !fault.empty())
      return Usage::Tell(usage, fault);
  if (files.empty()) return Usage::Tell(usage, "There is no journey to play.");
  setenv("LANG", "en", 1);
  for (const std::string& file : files) {
    Journey journey(file, std::filesystem::path(Files::Built()).parent_path());
    if (!journey.Run()) {
      std::fprintf(stderr, "%s\n", journey.Error().c_str());
      return 1;
    }
  }
}
