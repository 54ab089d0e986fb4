#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Routine.h"
#include "foundation/kit/ComponentAssistant.h"

class SoundSource;
struct SoundClip;

// The board's sounds by name, and music of its own for levels that want it. The same effect sounds
// once when many play it at the same moment.
class AudioAssistant final : public ComponentAssistant<AudioAssistant> {
 public:
  struct MusicTrack {
    std::string name;
    const SoundClip* track = nullptr;
    void Describe(Fields& f);
  };
  // One of its clips is played, by chance.
  struct Sound {
    std::string name;
    std::vector<const SoundClip*> clips;
    void Describe(Fields& f);
  };

  void Describe(Fields& f) override;
  void OnCreate() override;

  // Of the newest assistant; unknown names are silent.
  static void Shot(std::string_view name);
  // Fades to the track; an unknown name ends the music.
  static void PlayMusic(std::string_view trackName);
  // To be called when the player switched music or sounds.
  void UpdateMuteStatus();

  std::vector<MusicTrack> tracks;
  std::vector<Sound> sounds;  // all other effects sound by their own names

 private:
  Routine<> FadeTo(const SoundClip* clip);
  // None when nothing has that name.
  const SoundClip* Choose(std::string_view name) const;

  Ref<SoundSource> music;
  Ref<SoundSource> sfx;
  std::string currentTrack;
};
