#pragma once

#include <string>

// Thrown where a request turns out to be one that the cloud doesn't serve. Nothing of it then stays.
struct Refusal {
  int status;  // as in HTTP
  std::string reason;
};
