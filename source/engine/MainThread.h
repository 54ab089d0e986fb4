#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

// The road back to the game's thread for answers that come on others.
namespace MainThread {

// Runs at the start of the next frame, in posting order. What a running action posts runs in the
// same frame; what another thread posts meanwhile runs in the next.
void Post(std::function<void()> action);

// Lets another thread work, and then runs the rest at the start of a frame. One with a fixed step waits for it, so that
// a script gives the same run however quick the machine is.
void PostAfter(std::function<void()> work, std::function<void()> rest);

// The same for work that has a result. References and callbacks belong into `take`, never into the work.
template <class Work, class Take>
void TakeFrom(Work work, Take take) {
  const auto result = std::make_shared<std::invoke_result_t<Work>>();
  PostAfter([result, work = std::move(work)] { *result = work(); },
            [result, take = std::move(take)] { take(std::move(*result)); });
}

// The engine's part of a frame.
void Run();
void Clear();

}  // namespace MainThread
