#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "cloud/Streams.h"
#include "cloud/Tree.h"

// What a game asks of its stream with "POST /events/STREAM". Throws a Refusal when it can't be read.
struct StreamRequest {
  explicit StreamRequest(const nlohmann::json& body);

  std::vector<std::string> forget;
  Streams::Wishes listen;
  Tree::Values atEnd;
};
