#include "foundation/SaveFile.h"

#include <filesystem>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <thread>
#include <utility>
#include <vector>

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/MainThread.h"
#include "engine/Vault.h"
#include "engine/VaultKey.h"
#include "foundation/FailedSave.h"

namespace SaveFile {
namespace {

std::string Newest() { return Files::Data() + "/playerData.sav"; }
std::string Previous() { return Newest() + ".previous"; }

// --- The stored form: compressed, as text, encrypted

std::string CompressAndEncodeString(std::string_view json) { return Vault::ToBase64(Files::Compress(json)); }

std::string DecodeAndUncompressString(std::string_view text) {
  const std::optional<std::string> block = Vault::FromBase64(text);
  if (!block) throw std::runtime_error("no Base64 text");
  if (block->size() < 8) throw std::runtime_error("inputBuffer size is invalid");
  std::optional<std::string> json = Files::Decompress(*block);
  if (!json) throw std::runtime_error("inputBuffer size is invalid or has been corrupted");
  return std::move(*json);
}

std::string ReadFile(const std::string& path) {
  std::string text;
  const Vault::Result result = Vault::Load(path, text);
  if (result == Vault::Result::NotAContainer)
    text = Files::Read(path).value_or("");
  else if (result != Vault::Result::Ok)
    throw std::runtime_error("can't be opened");
  return DecodeAndUncompressString(text);
}

// The new save is safe on the disk before it takes the place of the old one. Without encryption it
// is better than none, but not where an older one waits for its lost key.
bool WriteFile(const std::string& path, std::string_view json) {
  const std::string text = CompressAndEncodeString(json), next = path + ".next";
  if (!Vault::Store(next, text) && (VaultKey::IsLost() || !Files::Write(next, text))) return false;
  if (!Files::Sync(next)) return false;
  Files::Rename(path, path + ".previous");
  if (!Files::Rename(next, path)) return false;
  Files::Sync(std::filesystem::path(path).parent_path());  // its new name, too; some disks can't do that
  return true;
}

// Keeps what can't be read, for whoever may repair it.
void PutAside(const std::string& path) {
  int number = 1;
  const auto name = [&] { return Newest() + ".unreadable" + std::to_string(number); };
  while (Files::Exists(name())) ++number;
  Files::Rename(path, name());
}

// --- The thread. It lives for as long as something waits.

class Writer {
 public:
  using OnTried = std::function<void(bool)>;

  ~Writer() { Finish(); }

  void Write(std::string path, std::string json, OnTried onTried) {
    const std::lock_guard lock(mutex);
    if (!waiting) waiting.emplace();
    waiting->path = std::move(path);
    waiting->json = std::move(json);
    if (onTried) waiting->onTried.push_back(std::move(onTried));
    Start();
  }
  void Finish() {
    if (thread.joinable()) thread.join();
    if (!HasFailed()) return;
    Retry();
    thread.join();
  }
  bool HasFailed() {
    const std::lock_guard lock(mutex);
    return failed.has_value();
  }
  void Retry() {
    const std::lock_guard lock(mutex);
    if (!failed || isRunning) return;
    waiting = failed;
    Start();
  }
  void Forget() {
    const std::lock_guard lock(mutex);
    failed.reset();
  }

 private:
  struct Save {
    std::string path;
    std::string json;
    std::vector<OnTried> onTried;  // also of those that it replaced
  };

  void Start() {
    if (isRunning) return;
    if (thread.joinable()) thread.join();
    thread = std::thread(&Writer::Run, this);
    isRunning = true;  // only now: without a thread the next save tries again
  }
  void Run() {
    while (std::optional<Save> save = Next()) {
      const bool isWritten = WriteFile(save->path, save->json);
      if (!save->onTried.empty())
        MainThread::Post([told = std::exchange(save->onTried, {}), isWritten] {
          for (const OnTried& tell : told) tell(isWritten);
        });
      const std::lock_guard lock(mutex);
      failed = isWritten ? std::nullopt : std::move(save);
    }
  }
  std::optional<Save> Next() {
    const std::lock_guard lock(mutex);
    isRunning = waiting.has_value();
    return std::exchange(waiting, {});
  }

  std::mutex mutex;
  std::optional<Save> waiting;
  std::optional<Save> failed;  // the last one, if it isn't on the disk
  bool isRunning = false;
  std::thread thread;
};

// Made after the log and the folders, which it uses to its end.
Writer& GetWriter() {
  static Writer writer;
  return writer;
}

}  // namespace

void Write(std::string json, std::function<void(bool)> onTried) {
  Log::Debug("SAVE GAME!!");
  std::string path = Newest();
  GetWriter().Write(std::move(path), std::move(json), std::move(onTried));
}

void Finish() { GetWriter().Finish(); }

bool Load(const std::function<void(std::string_view json)>& read) {
  Finish();
  for (const std::string& path : {Newest(), Previous()}) {
    if (!Files::Exists(path)) continue;
    try {
      read(ReadFile(path));
      return true;
    } catch (const std::runtime_error& error) {
      Log::Error("[SaveManager] " + path + ": " + error.what());
      if (!VaultKey::IsLost()) PutAside(path);
    }
  }
  Log::Debug("Save Game Not Exist");
  return false;
}

bool Exists() {
  Finish();
  return Files::Exists(Newest()) || Files::Exists(Previous());
}

bool Delete() {
  Finish();
  GetWriter().Forget();
  Files::Delete(Newest());
  Files::Delete(Previous());
  return !Exists();
}

}  // namespace SaveFile

bool FailedSave::Exists() { return SaveFile::GetWriter().HasFailed(); }
void FailedSave::Retry() { SaveFile::GetWriter().Retry(); }
