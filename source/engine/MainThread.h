#pragma once

#include <functional>

// The road back to the game's thread for answers that come on others.
namespace MainThread {

// Runs at the start of the next frame, in posting order. What a running action posts runs in the
// same frame; what another thread posts meanwhile runs in the next.
void Post(std::function<void()> action);

// The engine's part of a frame.
void Run();
void Clear();

}  // namespace MainThread
