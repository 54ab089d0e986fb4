#include "DiskWatch.h"

#include <unistd.h>

#include <filesystem>
#include <map>
#include <mutex>

namespace {

std::mutex mutex;  // saves and clouds have threads of their own

std::map<std::string, int>& Counts() {
  static auto& counts = *new std::map<std::string, int>;
  return counts;
}

int Note(int file) {
  std::error_code error;
  const std::string path = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file), error);
  const std::lock_guard lock(mutex);
  ++Counts()[path];
  return 0;
}

}  // namespace

int DiskWatch::Syncs(const std::string& path) {
  const std::lock_guard lock(mutex);
  return Counts()[std::filesystem::canonical(path)];
}

// They take the place of the system's, also for its libraries. No test waits for the disk: none cuts the power.
extern "C" int fsync(int file) { return Note(file); }
extern "C" int fdatasync(int file) { return Note(file); }
