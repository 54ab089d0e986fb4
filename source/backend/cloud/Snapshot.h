#pragma once

#include <string>

// A node of the cloud's tree as it was read.
struct Snapshot {
  std::string json;  // empty when there is no such node
  explicit operator bool() const { return !json.empty(); }
};
