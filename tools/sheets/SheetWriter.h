#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "Surface.h"

// A painted sprite on its way into a sheet.
struct PaintedSprite {
  std::optional<Surface> surface;
  bool solid = false;
  std::string sheet{};  // the rest is filled in by the writer
  int x = 0, y = 0;
};

// Packs the sprites of one group into as few sheets as it takes and writes them.
// What a sheet's file holds stands over the game's PackedSheet.
class SheetWriter {
 public:
  static constexpr int largestSheet = 2048;
  static constexpr int border = 2;
  static constexpr int largestSprite = largestSheet - 2 * border;

  SheetWriter(std::filesystem::path folder, std::string group) : folder(std::move(folder)), group(std::move(group)) {}

  void Write(std::vector<PaintedSprite*> sprites);

 private:
  std::vector<PaintedSprite*> Place(std::vector<PaintedSprite*>& sprites) const;
  void WriteSheet(const std::vector<PaintedSprite*>& sprites, const std::string& name) const;

  std::filesystem::path folder;
  std::string group;
};
