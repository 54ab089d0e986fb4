#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Files of the game. A write goes beside the old file and is then renamed over it: a reader finds
// the old content or the new one, never less.
namespace Files {

using Path = std::string;

// Folders: what the game came with, what it keeps, what may be deleted, and the player's pictures.
const Path& Assets();  // of the source tree: texts, templates, sounds, levels
const Path& Built();   // made by the build: sheets, fonts
Path Data();           // of this run; only its owner can read it
Path Cache();
Path Pictures();
void SetAssets(Path assets, Path built);
void SetData(Path data);

std::optional<std::string> Read(const Path& path);
bool Write(const Path& path, std::string_view content);
// Waits until the file would outlast a power cut. That can take longer than a frame.
bool Sync(const Path& path);
bool Exists(const Path& path);
bool Delete(const Path& path);
bool Rename(const Path& from, const Path& to);
// Names in the folder, sorted.
std::vector<std::string> List(const Path& folder);

// A path below `root` from a name that came from outside; empty when it would lead out of it.
Path Below(const Path& root, std::string_view name);

// LZ4 blocks with their length in front. None when the data is no such block.
std::string Compress(std::string_view data);
std::optional<std::string> Decompress(std::string_view data);

}  // namespace Files
