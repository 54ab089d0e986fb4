/*
 * Keeps the first reason told for a failure and asks the engine to quit; later reasons don't
 * replace it.
 */
#include "engine/Failure.h"

#include <utility>

#include "engine/Engine.h"
#include "engine/RunState.h"

namespace Failure {

static RunState<std::string> told;

void Tell(std::string reason) {
  if (told->empty()) *told = std::move(reason);
  Engine::Quit();
}

const std::string& Reason() { return *told; }

}  // namespace Failure
