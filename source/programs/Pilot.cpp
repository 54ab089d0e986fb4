#include <cstdio>

#include "pilot/Journey.h"

// Plays journeys: pilot FILE...
int main(int count, char** arguments) {
  for (int i = 1; i < count; ++i) {
    Journey journey(arguments[i]);
    if (journey.Run()) continue;
    std::fprintf(stderr, "%s:%d: %s\n", arguments[i], journey.Line(), journey.Error().c_str());
    return 1;
  }
}
