/*
 * Shares numbered work among as many threads as the machine reports cores, and waits for them all.
 * An item that throws a std::exception does not stop the others; the messages are joined in the
 * order of the items and thrown together.
 */
#include "InParallel.h"

#include <algorithm>
#include <atomic>
#include <numeric>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

void InParallel(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::vector<std::string> errors(count);
  const auto workOn = [&] {
    // The atomic step gives each number to one thread only, so no two write to the same error.
    for (size_t i = next++; i < count; i = next++) {
      try {
        work(i);
      } catch (const std::exception& error) {
        errors[i] = std::string(error.what()) + "\n";
      }
    }
  };
  std::vector<std::thread> threads;
  // hardware_concurrency may be 0 where the number is unknown.
  for (unsigned i = 0; i < std::max(1U, std::thread::hardware_concurrency()); ++i) {
    threads.emplace_back(workOn);
  }
  for (std::thread& thread : threads) {
    thread.join();
  }
  const std::string all = std::accumulate(errors.begin(), errors.end(), std::string());
  if (!all.empty()) {
    throw std::runtime_error(all);
  }
}
