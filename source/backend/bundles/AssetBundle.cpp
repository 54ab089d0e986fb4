/*
 * Unpacks a zip archive from memory and sorts its files into sprites and texts. Each file is tried
 * as a picture, then as a sheet or the list of sprites, and what is neither becomes a text. Sheets
 * are joined with their list only after the last file, so their order in the archive doesn't
 * matter. One bad entry discards the whole bundle.
 */
#include "backend/bundles/AssetBundle.h"

#include <zip.h>

#include <filesystem>
#include <map>

#include "engine/Sprite.h"
#include "engine/SpriteSheet.h"
#include "engine/Texture.h"

namespace {

constexpr zip_uint64_t largest = 256 << 20;  // unpacked, all files together

struct Picture {
  std::shared_ptr<Texture> texture;
  Sprite sprite;
};

// A picture becomes a sprite with the name of its file.
bool TakePicture(AssetBundle& bundle, const std::filesystem::path& path, const std::string& content) {
  std::shared_ptr<Texture> texture;
  if (path.extension() == ".png" || path.extension() == ".jpg") texture = Texture::Decode(content);
  if (!texture) return false;
  // The sprite lives on the heap beside its texture, so the pointer to it stays good when the
  // bundle is moved.
  auto picture = std::make_shared<Picture>(Picture{texture, texture->AsSprite()});
  picture->sprite.name = path.stem();
  bundle.sprites.push_back(&picture->sprite);
  bundle.pictures.push_back(std::move(picture));
  return true;
}

// Sheets come with a list of the sprites on them, like the game's own.
struct Sheets {
  std::map<std::string, std::string> names;  // under which the game finds them, by those in the list
  std::vector<Sprite> sprites;
};

bool TakeSheet(Sheets& sheets, const std::filesystem::path& path, std::string& content) {
  if (path == "sprites.txt") return sheets.sprites = SpriteSheet::ReadList(content), true;
  if (path.extension() != ".sheet") return false;
  sheets.names[path.stem()] = Sprite::AddSheet(std::move(content));
  return true;
}

void AddSheets(AssetBundle& bundle, std::shared_ptr<Sheets> sheets) {
  for (Sprite& sprite : sheets->sprites) {
    // A sheet that isn't in the archive gets an empty name here, and its sprites are left out.
    sprite.sheet = sheets->names[sprite.sheet];
    if (!sprite.sheet.empty()) bundle.sprites.push_back(&sprite);
  }
  // The bundle's sprites point into this list, so it has to be kept with them and mustn't grow any
  // more.
  bundle.pictures.push_back(std::move(sheets));
}

}  // namespace

AssetBundle AssetBundle::Read(const std::string& name, const std::string& archive) {
  AssetBundle bundle;
  const auto sheets = std::make_shared<Sheets>();
  zip_source_t* source = zip_source_buffer_create(archive.data(), archive.size(), 0, nullptr);
  zip_t* zip = zip_open_from_source(source, ZIP_RDONLY, nullptr);
  // The source still belongs to the caller when opening fails; after success it goes with the
  // archive.
  if (!zip) return zip_source_free(source), bundle;
  zip_uint64_t left = largest;
  bool isGood = true;
  for (zip_int64_t i = 0; isGood && i < zip_get_num_entries(zip, 0); ++i) {
    zip_stat_t entry;
    // Checked before memory is taken for the entry. It also keeps the subtraction below from
    // wrapping round, as the sizes are unsigned.
    isGood = zip_stat_index(zip, i, 0, &entry) == 0 && entry.size <= left;
    if (!isGood || std::string_view(entry.name).ends_with('/')) continue;
    left -= entry.size;
    std::string text(entry.size, '\0');
    zip_file_t* file = zip_fopen_index(zip, i, 0);
    isGood = file && zip_fread(file, text.data(), text.size()) == static_cast<zip_int64_t>(text.size());
    if (file) zip_fclose(file);
    // A picture that can't be decoded ends up among the texts, too.
    if (isGood && !TakePicture(bundle, entry.name, text) && !TakeSheet(*sheets, entry.name, text))
      bundle.texts.emplace_back(entry.name, std::move(text));
  }
  zip_discard(zip);
  if (!isGood) return {};
  AddSheets(bundle, sheets);
  bundle.name = name;
  return bundle;
}
