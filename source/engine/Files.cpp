#include "engine/Files.h"

#include <fcntl.h>
#include <lz4.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "engine/Log.h"

namespace fs = std::filesystem;

namespace Files {
namespace {

struct Folders {
  Path assets = LORVANE_ASSETS;
  Path built = LORVANE_BUILT;
  Path data;  // empty: the player's own
};

// Never removed: the thread that writes saves may need them while the program ends.
Folders& GetFolders() {
  static Folders& folders = *new Folders;
  return folders;
}

// Where the system keeps the data of this player's programs. Made here, only its owner can read it.
const Path& OwnData() {
  static const Path& folder = *[] {
    if (const passwd* player = getpwuid(getuid()); player && !std::getenv("HOME")) setenv("HOME", player->pw_dir, 0);
    const char *given = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    const Path fallback = "lorvane-data";
    Path path = fallback;
    if (given && *given)
      path = fs::path(given) / "lorvane";
    else if (home)
      path = fs::path(home) / ".local/share/lorvane";
    for (std::size_t end = 0; end != path.npos;) {
      end = path.find('/', end + 1);
      mkdir(path.substr(0, end).c_str(), 0700);
    }
    std::error_code error;
    return new Path(fs::is_directory(path, error) ? path : fallback);
  }();
  return folder;
}

// All bytes, readable only by the owner.
bool WriteWhole(const Path& path, std::string_view content) {
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (file < 0) return false;
  while (!content.empty()) {
    const ssize_t written = write(file, content.data(), content.size());
    if (written <= 0) break;
    content.remove_prefix(static_cast<std::size_t>(written));
  }
  return close(file) == 0 && content.empty();
}

}  // namespace

// --- Folders

const Path& Assets() { return GetFolders().assets; }
const Path& Built() { return GetFolders().built; }
Path Data() { return GetFolders().data.empty() ? OwnData() : GetFolders().data; }
Path Cache() { return Data() + "/cache"; }

Path Pictures() {
  const char* home = std::getenv("HOME");
  return GetFolders().data.empty() && home ? Path(home) + "/Pictures/Lorvane" : Data() + "/pictures";
}

void SetAssets(Path assets, Path built) {
  GetFolders().assets = std::move(assets);
  GetFolders().built = std::move(built);
}

void SetData(Path data) {
  GetFolders().data = std::move(data);
  if (GetFolders().data.empty()) return;
  std::error_code error;
  fs::create_directories(Data(), error);
  fs::permissions(Data(), fs::perms::owner_all, error);
  if (error) Log::Error("[Files] " + Data() + ": " + error.message());
}

// --- Files

std::optional<std::string> Read(const Path& path) {
  constexpr std::uintmax_t most = 1 << 28;  // only a damaged disk shows larger ones, and no memory would hold them
  std::error_code error;
  if (!fs::is_regular_file(path, error)) return {};
  const std::uintmax_t size = fs::file_size(path, error);
  if (error || size > most) return {};  // another thread may have removed it just now
  std::string content(size, '\0');
  std::ifstream file(path, std::ios::binary);
  if (!file.read(content.data(), static_cast<std::streamsize>(size))) return {};
  return content;
}

bool Write(const Path& path, std::string_view content) {
  std::error_code error;
  fs::create_directories(fs::path(path).parent_path(), error);
  const Path beside = path + ".new";
  if (WriteWhole(beside, content) && Rename(beside, path)) return true;
  Log::Error("[Files] " + path + " can't be written: " + std::strerror(errno));
  Delete(beside);
  return false;
}

bool Sync(const Path& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return false;
  const bool isSafe = fsync(file) == 0;
  return close(file) == 0 && isSafe;
}

bool Exists(const Path& path) {
  std::error_code error;
  return fs::exists(path, error);
}

bool Delete(const Path& path) {
  std::error_code error;
  return fs::remove(path, error);
}

bool Rename(const Path& from, const Path& to) {
  std::error_code error;
  fs::rename(from, to, error);
  return !error;
}

std::vector<std::string> List(const Path& folder) {
  std::vector<std::string> names;
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(folder, error)) names.push_back(entry.path().filename());
  std::sort(names.begin(), names.end());
  return names;
}

Path Below(const Path& root, std::string_view name) {
  if (name.empty() || name.front() == '/' || name.find('\\') != name.npos || name.find('\0') != name.npos) return {};
  const fs::path inside = fs::path(name).lexically_normal();
  if (inside == "." || *inside.begin() == "..") return {};
  return root + "/" + inside.string();
}

// --- LZ4: the length of the content, the length of what follows, and either an LZ4 block or, where
// that would not be shorter, the content as it is. Lengths are 32 bits, little end first.

namespace {

constexpr std::size_t headSize = 8;

void PutLength(char* to, std::size_t length) {
  for (int i = 0; i < 4; ++i) to[i] = static_cast<char>(length >> (8 * i));
}

std::size_t GetLength(const char* from) {
  std::size_t length = 0;
  for (int i = 0; i < 4; ++i) length |= static_cast<std::size_t>(static_cast<unsigned char>(from[i])) << (8 * i);
  return length;
}

}  // namespace

std::string Compress(std::string_view data) {
  const int size = static_cast<int>(data.size());
  std::string block(headSize + data.size(), '\0');
  int stored = LZ4_compress_default(data.data(), block.data() + headSize, size, size);
  if (stored <= 0 || stored >= size) {
    stored = size;
    std::copy(data.begin(), data.end(), block.begin() + headSize);
  }
  PutLength(block.data(), data.size());
  PutLength(block.data() + 4, static_cast<std::size_t>(stored));
  block.resize(headSize + static_cast<std::size_t>(stored));
  return block;
}

std::optional<std::string> Decompress(std::string_view data) {
  if (data.size() < headSize) return {};
  const std::size_t length = GetLength(data.data()), stored = GetLength(data.data() + 4);
  data.remove_prefix(headSize);
  if (stored > data.size()) return {};
  if (stored >= length) return std::string(data.substr(0, length));
  // LZ4 never shrinks more than that: a broken length must not take all memory.
  if (length > stored * 255 + 64) return {};
  std::string content(length, '\0');
  const int read = LZ4_decompress_safe(data.data(), content.data(), static_cast<int>(stored), static_cast<int>(length));
  if (read != static_cast<int>(length)) return {};
  return content;
}

}  // namespace Files
