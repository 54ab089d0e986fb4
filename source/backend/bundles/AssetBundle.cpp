#include "backend/bundles/AssetBundle.h"

#include <zip.h>

#include <filesystem>

#include "engine/Sprite.h"
#include "engine/Texture.h"

namespace {

constexpr zip_uint64_t largest = 256 << 20;  // unpacked, all files together

struct Picture {
  std::shared_ptr<Texture> texture;
  Sprite sprite;
};

// Pictures become sprites with the name of their file.
void Add(AssetBundle& bundle, const std::string& path, std::string content) {
  const std::filesystem::path file = path;
  std::shared_ptr<Texture> texture;
  if (file.extension() == ".png" || file.extension() == ".jpg") texture = Texture::Decode(content);
  if (!texture) return void(bundle.texts.emplace_back(path, std::move(content)));
  auto picture = std::make_shared<Picture>(Picture{texture, texture->AsSprite()});
  picture->sprite.name = file.stem();
  bundle.sprites.push_back(&picture->sprite);
  bundle.pictures.push_back(std::move(picture));
}

}  // namespace

AssetBundle AssetBundle::Read(const std::string& name, const std::string& archive) {
  AssetBundle bundle;
  zip_source_t* source = zip_source_buffer_create(archive.data(), archive.size(), 0, nullptr);
  zip_t* zip = zip_open_from_source(source, ZIP_RDONLY, nullptr);
  if (!zip) return zip_source_free(source), bundle;
  zip_uint64_t left = largest;
  bool isGood = true;
  for (zip_int64_t i = 0; isGood && i < zip_get_num_entries(zip, 0); ++i) {
    zip_stat_t entry;
    isGood = zip_stat_index(zip, i, 0, &entry) == 0 && entry.size <= left;
    if (!isGood || std::string_view(entry.name).ends_with('/')) continue;
    left -= entry.size;
    std::string text(entry.size, '\0');
    zip_file_t* file = zip_fopen_index(zip, i, 0);
    isGood = file && zip_fread(file, text.data(), text.size()) == static_cast<zip_int64_t>(text.size());
    if (file) zip_fclose(file);
    if (isGood) Add(bundle, entry.name, std::move(text));
  }
  zip_discard(zip);
  if (!isGood) return {};
  bundle.name = name;
  return bundle;
}
