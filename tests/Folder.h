#pragma once

#include <filesystem>
#include <string>

#include "engine/Files.h"
#include "engine/Vault.h"
#include "foundation/SaveFile.h"

// A place for the files of one test. When it ends they are removed, and the game has its folders back.
struct Folder {
  Folder() = default;
  ~Folder() {
    SaveFile::Finish();
    Files::SetAssets(assets, built);
    Files::SetData(data);
    std::filesystem::remove_all(path);
  }
  Folder(const Folder&) = delete;

  // Shows what another folder holds, but for one name.
  void LinkAllBut(std::string_view missing, const std::string& other) const {
    std::filesystem::create_directories(path);
    for (const auto& entry : std::filesystem::directory_iterator(other))
      if (entry.path().filename() != missing)
        std::filesystem::create_symlink(entry, path + "/" + entry.path().filename().string());
  }

  const std::string path = std::filesystem::temp_directory_path() / ("lorvane-test-" + Vault::RandomId());

 private:
  const Files::Path assets = Files::Assets(), built = Files::Built(), data = Files::Data();
};
