/*
 * Collects file contents by path and hands the whole batch to one background thread at a time;
 * what comes in meanwhile waits for a later frame's Run.
 */
#include "engine/DiskWriter.h"

#include <chrono>
#include <future>
#include <map>
#include <utility>

#include "engine/Clock.h"
#include "engine/Files.h"

namespace DiskWriter {
namespace {

using Contents = std::map<std::string, std::string>;  // by path
Contents waiting;
std::future<void> writing;  // on a thread of its own: those of MainThread::PostAfter unpack pictures

void WriteAll(const Contents& contents) {
  for (const auto& [path, content] : contents) Files::Write(path, content);
}

}  // namespace

void Write(const std::string& path, std::string content) { waiting[path] = std::move(content); }

void Finish() {
  // The older batch must be on disk first, or its thread could overwrite newer content of the same
  // path.
  if (writing.valid()) writing.get();
  WriteAll(std::exchange(waiting, {}));
}

void Run() {
  if (Clock::IsSimulated()) return Finish();
  const bool isBusy = writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
  if (!isBusy && !waiting.empty()) writing = std::async(std::launch::async, WriteAll, std::exchange(waiting, {}));
}

}  // namespace DiskWriter
