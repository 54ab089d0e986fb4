#include <cstdio>
#include <filesystem>
#include <string_view>

#include "engine/Files.h"
#include "engine/Setup.h"
#include "pilot/Journey.h"

// Plays journeys, each from a fresh start, and stops at the first that fails.
int main(int count, char** arguments) {
  if (count < 2 || std::string_view(arguments[1]).starts_with("--")) {
    std::fputs("usage: pilot [SETTING=VALUE...] JOURNEY...   (they lie in tests/journeys/)\n", stderr);
    return 2;
  }
  for (int i = 1; i < count; ++i) {
    if (Setup::TakeArguments(1, arguments + i)) continue;
    Journey journey(arguments[i], std::filesystem::path(Files::Built()).parent_path());
    if (!journey.Run()) {
      std::fprintf(stderr, "%s\n", journey.Error().c_str());
      return 1;
    }
  }
}
