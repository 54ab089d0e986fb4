#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/Files.h"
#include "engine/Setup.h"
#include "pilot/Journey.h"
#include "programs/Usage.h"

// Plays journeys, each from a fresh start, and stops at the first that fails. They read English, whatever the machine's
// language.
int main(int count, char** arguments) {
  constexpr const char* usage = "pilot [SETTING=VALUE...] JOURNEY...   (they lie in tests/journeys/)";
  if (Usage::IsAskedFor(count, arguments)) return Usage::Tell(usage);
  if (count < 2) return Usage::Tell(usage, "There is no journey to play.");
  setenv("LANG", "en", 1);
  for (int i = 1; i < count; ++i) {
    if (std::string_view(arguments[i]).find('=') != std::string_view::npos) {
      if (const std::string fault = Setup::TakeArgument(arguments[i]); !fault.empty()) return Usage::Tell(usage, fault);
      continue;
    }
    Journey journey(arguments[i], std::filesystem::path(Files::Built()).parent_path());
    if (!journey.Run()) {
      std::fprintf(stderr, "%s\n", journey.Error().c_str());
      return 1;
    }
  }
}
