/*
 * Finds sprites by name or by group of sheets in a list that is read once, and reads the packed
 * sheets that hold their pixels. A sheet comes from the build's folder or, when AddSheet took it
 * in during a run, from memory. The added ones are guarded by a mutex, because other threads read
 * sheets as well.
 */
#include "engine/Sprite.h"

#include <cstdint>
#include <map>
#include <mutex>
#include <utility>

#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackedSheet.h"
#include "engine/RunState.h"
#include "engine/SpriteSheet.h"
#include "engine/Texture.h"

namespace {

using Sprites = std::map<std::string, Sprite, std::less<>>;

// The list that the build wrote beside the sheets.
Sprites ReadList() {
  Sprites sprites;
  // Without the file the text is empty and there are no sprites. When a name comes twice, the
  // later line wins.
  for (Sprite& sprite : SpriteSheet::ReadList(Files::Read(Files::Built() + "/sheets/sprites.txt").value_or("")))
    sprites[sprite.name] = std::move(sprite);
  return sprites;
}

const Sprites& AllSprites() {
  // Read at the first use and constant from then on, so the pointers that Find and AllOn give out
  // stay valid.
  static const Sprites sprites = ReadList();
  return sprites;
}

std::string SheetPath(const std::string& sheet) { return Files::Built() + "/sheets/" + sheet + ".sheet"; }

RunState<std::map<std::string, std::string>> addedSheets;
std::mutex mutex;  // of these: other threads unpack pictures, too

std::string ReadFile(const std::string& sheet) {
  {
    // Held only while the text is looked up and copied; the disk is read without it, so threads
    // don't wait for each other's files.
    const std::lock_guard lock(mutex);
    if (const auto added = addedSheets->find(sheet); added != addedSheets->end()) return added->second;
  }
  return Files::Read(SheetPath(sheet)).value_or("");
}

}  // namespace

PackedSheet Sprite::ReadSheet(const std::string& sheet) {
  PackedSheet pixels(ReadFile(sheet));
  // No width is the sign of a missing or unreadable sheet; the caller still gets the empty one and
  // has to check.
  if (!pixels.Width()) Log::Error("[Sprite] There is no sound sheet " + sheet);
  return pixels;
}

std::string Sprite::AddSheet(std::string file) {
  static int count = 0;  // names never return, since somebody may remember what lay on a sheet
  // Unpacked only as a test: what has no width gets an empty name and isn't kept.
  if (!PackedSheet(file).Width()) return {};
  const std::string name = "package/" + std::to_string(++count);
  const std::lock_guard lock(mutex);
  (*addedSheets)[name] = std::move(file);
  return name;
}

const Sprite* Sprite::Find(std::string_view name) {
  const auto found = AllSprites().find(name);
  return found == AllSprites().end() ? nullptr : &found->second;
}

namespace {

// What a sheet can't hold lies on the next one: "ui", "ui_2", "ui_3".
bool IsPartOf(std::string_view sheet, std::string_view group) {
  // For the group "ui", the sheet "ui" leaves nothing and "ui_2" leaves "_2", so both belong to
  // it; "uix" leaves "x" and doesn't.
  if (!sheet.starts_with(group)) return false;
  const std::string_view rest = sheet.substr(group.size());
  std::int64_t number;
  return rest.empty() || (rest.front() == '_' && types::ReadNumber(rest.substr(1), number));
}

}  // namespace

// Sorted by sprite name, as the map is.
std::vector<const Sprite*> Sprite::AllOn(std::string_view group) {
  std::vector<const Sprite*> found;
  for (const auto& [name, sprite] : AllSprites())
    if (IsPartOf(sprite.sheet, group)) found.push_back(&sprite);
  return found;
}
