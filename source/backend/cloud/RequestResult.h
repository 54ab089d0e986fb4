#pragma once

#include <optional>

#include "backend/cloud/Failure.h"

// How a request of the account ended: with a result, with a failure, or called off by the player.
template <class T>
struct RequestResult {
  std::optional<T> result;
  Failure exceptions;
  bool isCancelled = false;
};
