#pragma once

#include <string>

// The cloud's copy of a player's record: its three parts as JSON, each empty when the cloud has none.
struct PlayerParts {
  std::string privateJson, publicJson, socialJson;
};
