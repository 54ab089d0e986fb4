// Paints whole rooms as JPEG files, as if players had sent photos of them:
//
//     photos PICTURES ICONS FONT TABLE OUTPUT
//
// PICTURES, ICONS and FONT are those of the sheets. TABLE is a list in the form of sprites.txt that builds on it;
// OUTPUT gets a file for each of its own sprites.
#include <turbojpeg.h>

#include <filesystem>
#include <fstream>
#include <iostream>
#include <memory>
#include <stdexcept>

#include "IconSet.h"
#include "InParallel.h"
#include "Painter.h"
#include "SheetWriter.h"
#include "SpriteTable.h"

namespace {

void WritePhoto(const Surface& surface, const std::filesystem::path& file) {
  constexpr int quality = 80;
  const std::unique_ptr<void, int (*)(tjhandle)> writer(tjInitCompress(), tjDestroy);
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  const int result = tjCompress2(writer.get(), reinterpret_cast<const unsigned char*>(surface.Row(0)), surface.Width(),
                                 cairo_image_surface_get_stride(surface.Get()), surface.Height(), TJPF_BGRX, &bytes,
                                 &size, TJSAMP_420, quality, 0);
  std::ofstream stream(file, std::ios::binary);
  stream.write(reinterpret_cast<const char*>(bytes), static_cast<std::streamsize>(size));
  tjFree(bytes);
  if (result != 0 || !stream.flush()) {
    throw std::runtime_error("Cannot write " + file.string());
  }
}

void MakePhotos(char** arguments) {
  const std::filesystem::path pictures = arguments[1], output = arguments[5];
  const size_t known = SpriteTable(pictures / "sprites.txt").Recipes().size();
  SpriteTable table(pictures / "sprites.txt");
  table.Add(arguments[4]);
  const IconSet icons(arguments[2], table.Icons());
  const Painter painter(table, icons, pictures);
  std::filesystem::remove_all(output);
  std::filesystem::create_directories(output);
  InParallel(table.Recipes().size() - known, [&](size_t i) {
    const Recipe& recipe = table.Recipes()[known + i];
    WritePhoto(painter.Paint(recipe, SheetWriter::largestSprite), output / (recipe.name + ".jpg"));
  });
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 6) {
    std::cerr << "Usage: photos PICTURES ICONS FONT TABLE OUTPUT\n";
    return 2;
  }
  try {
    Painter::UseFont(arguments[3]);
    MakePhotos(arguments);
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
  return 0;
}
