#pragma once

#include <cstddef>
#include <functional>

// Calls work(0) to work(count - 1) on all cores. What fails is thrown at the end, all at once.
void InParallel(size_t count, const std::function<void(size_t)>& work);
