/*
 * Finds sounds by name in two folders, reads their length once and keeps them, so that later calls
 * for a name return the same pointer.
 */
#include "engine/SoundClip.h"

#include <vorbis/vorbisfile.h>

#include <map>

#include "engine/Files.h"

namespace {

// Seconds of an OGG file, or none when it can't be read.
float Length(const std::string& file) {
  OggVorbis_File ogg;
  if (ov_fopen(file.c_str(), &ogg) != 0) return 0;
  const double seconds = ov_time_total(&ogg, -1);
  ov_clear(&ogg);
  return static_cast<float>(seconds);
}

}  // namespace

const SoundClip* SoundClip::Find(std::string_view path) {
  static std::map<std::string, SoundClip> clips;  // for the program's life
  // Without a slash rfind gives npos, and npos + 1 wraps to 0, so "bomb" stays whole.
  const std::string name(path.substr(path.rfind('/') + 1));
  if (const auto found = clips.find(name); found != clips.end()) return &found->second;
  // The first folder wins when both hold the name. A miss isn't kept, so the next call looks at
  // the disk again.
  for (const char* folder : {"/sounds/SFX/", "/sounds/"}) {
    const std::string file = Files::Below(Files::Assets() + folder, name + ".ogg");
    if (file.empty() || !Files::Exists(file)) continue;
    return &clips.emplace(name, SoundClip{name, Length(file), file}).first->second;
  }
  return nullptr;
}
