/*
 * Keeps the first reason told and quits the engine; later reasons don't replace it.
 */
#include "engine/Breakdown.h"

#include <utility>

#include "engine/Engine.h"
#include "engine/RunState.h"

namespace Breakdown {

static RunState<std::string> told;

void Tell(std::string reason) {
  if (told->empty()) *told = std::move(reason);
  Engine::Quit();
}

const std::string& Reason() { return *told; }

}  // namespace Breakdown
