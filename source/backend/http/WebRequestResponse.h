#pragma once

#include <optional>
#include <string>

#include "engine/Callback.h"
#include "engine/Fields.h"
#include "engine/JsonText.h"

// Why a request failed; also how servers tell it. 500 is a failure of the network, 401 a player who
// isn't signed in, 400 an answer that can't be read, all others are the server's own.
struct WebRequestError {
  int errorCode = 0;
  std::string message;
  bool success = false;
  void Describe(Fields& f) { f("errorCode", errorCode)("message", message)("success", success); }
};

// What a server answers.
template <class T = JsonText>
struct WebRequestResponse {
  std::string message;
  bool success = false;
  T data{};
  void Describe(Fields& f) { f("message", message)("success", success)("data", data); }
};

// Comes exactly once, with one of both.
template <class T = JsonText>
using OnResponse = Callback<std::optional<WebRequestError>, std::optional<WebRequestResponse<T>>>;
