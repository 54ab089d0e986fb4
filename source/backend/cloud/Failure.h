#pragma once

#include <string>
#include <vector>

struct HttpAnswer;

// What went wrong in the cloud or on the way there. Without messages all went well:
//   if (failure) return Show(failure.messages.front());
struct Failure {
  std::vector<std::string> messages;
  int errorCode = 0;     // the cloud's own; 0 also when something on the way answered in its place
  bool isFinal = false;  // the cloud refused it: the same again would fail again
  explicit operator bool() const { return !messages.empty(); }
};

// Of a request that the cloud answers with an object.
Failure FailureOf(const HttpAnswer& answer);
