#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>

// The packages that games are fetching. Thousands may do so at once, and some take minutes, so each lies in memory
// once, as long as anybody needs it.
class Packages {
 public:
  // None when there is no such file.
  std::shared_ptr<const std::string> Read(const std::string& file);

 private:
  struct Package {
    std::int64_t written = 0;  // a newer one may take the file's place at any time
    std::weak_ptr<const std::string> content;
  };
  std::unordered_map<std::string, Package> known;  // by file
};
