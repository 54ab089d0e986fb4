/*
 * Finds, checks, repairs or makes the key that Vault locks files with. Each Get looks for a whole
 * key in the two files, then writes it back wherever it is missing or differs, so one good file
 * restores the other. A new key is made only when none is found and no file directly in the data
 * folder begins with the container mark.
 */
#include "engine/VaultKey.h"

#include <sodium.h>

#include <algorithm>
#include <array>
#include <mutex>
#include <vector>

#include "engine/Files.h"
#include "engine/Vault.h"

namespace VaultKey {
namespace {

constexpr std::size_t keySize = crypto_secretbox_KEYBYTES;

std::mutex keyMutex;  // saves are written on another thread

std::array<std::string, 2> KeyPaths() {
  const std::string path = Files::Data() + "/vault.key";
  return {path, path + ".copy"};
}

// One written file is enough for success, but both are tried. A file that already matches isn't
// written again.
bool Keep(const std::string& key) {
  const std::string file = key + Vault::Sha256(key);
  bool isKept = false;
  for (const std::string& path : KeyPaths())
    isKept |= Files::Read(path) == file || (Files::Write(path, file) && Files::Sync(path));
  return isKept;
}

// Empty when neither file holds a whole one.
std::string FindKey() {
  for (const std::string& path : KeyPaths()) {
    const std::string file = Files::Read(path).value_or("");
    // The size is checked first, so that an empty or short file never reaches substr with a start
    // beyond its end.
    if (file.size() > keySize && file.substr(keySize) == Vault::Sha256(file.substr(0, keySize)))
      return file.substr(0, keySize);
  }
  // That of an older version has no checksum.
  const std::string file = Files::Read(KeyPaths()[0]).value_or("");
  return file.size() == keySize ? file : std::string();
}

std::string NewKey() {
  std::string key(keySize, '\0');
  randombytes_buf(key.data(), key.size());
  return key;
}

bool HasLockedFiles() {
  const std::vector<std::string> names = Files::List(Files::Data());
  return std::any_of(names.begin(), names.end(), [](const std::string& name) {
    return Files::Read(Files::Data() + "/" + name).value_or("").starts_with(containerMark);
  });
}

}  // namespace

std::string Get() {
  const std::lock_guard lock(keyMutex);
  const std::string found = FindKey();
  // Must come before Keep, which would overwrite what is left of the old key files.
  if (found.empty() && HasLockedFiles()) return {};
  const std::string key = found.empty() ? NewKey() : found;
  // A found key is given even if it can't be written back; a new one only once it is kept, or
  // files would be locked with a key that is gone after the run.
  return Keep(key) || !found.empty() ? key : std::string();
}

bool IsLost() {
  const std::lock_guard lock(keyMutex);
  return FindKey().empty() && HasLockedFiles();
}

}  // namespace VaultKey
