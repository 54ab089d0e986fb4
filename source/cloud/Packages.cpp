/*
 * Reads a file only when nobody holds its content any more or its time has changed; an older
 * content lives on with those who still hold it.
 */
#include "cloud/Packages.h"

#include <filesystem>
#include <utility>

#include "engine/Files.h"

std::shared_ptr<const std::string> Packages::Read(const std::string& file) {
  std::error_code error;
  // Taken before the content: if the file is replaced in between, the next call sees another time
  // and reads it again.
  const std::int64_t written = std::filesystem::last_write_time(file, error).time_since_epoch().count();
  if (error) return nullptr;
  Package& package = known[file];
  auto content = package.content.lock();
  if (content && written == package.written) return content;
  auto read = Files::Read(file);
  if (!read) return nullptr;
  content = std::make_shared<const std::string>(std::move(*read));
  package = {written, content};
  return content;
}
