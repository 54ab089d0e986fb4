/*
 * Holds one main voice and a list of short ones, which sound together. Play and PlayOnce create
 * voices and hand the source to the mixer. Update then passes loudness, pitch and looping on to
 * the voices, drops those that have ended and tells whether one is left.
 */
#include "engine/SoundSource.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Mixer.h"
#include "engine/SoundClip.h"
#include "engine/Voice.h"

template struct Registered<SoundSource>;

SoundSource::SoundSource() = default;
// Defined here because the header only declares Voice, and unique_ptr needs the whole type to
// delete one.
SoundSource::~SoundSource() = default;

void SoundSource::Describe(Fields& f) {
  f("clip", clip)("loops", loops)("volume", volume)("pitch", pitch)("muted", muted)("group", group);
}

void SoundSource::OnDestroy() { Stop(); }

void SoundSource::Play() {
  voice.reset();
  if (!clip) return Log::Error("[SoundSource] " + Path() + " has no sound to play");
  // The exchange uses up the position set before, so the Play after this one starts at 0 again.
  voice = std::make_unique<Voice>(*clip, std::exchange(start, 0.f));
  Mixer::Add(this);
}

void SoundSource::Stop() {
  voice.reset();
  shorts.clear();
  // Also forgets a position set for the next Play, so SetPosition has to come after Stop.
  start = 0;
}

void SoundSource::Pause() {
  if (voice) voice->Pause(true);
}
void SoundSource::Resume() {
  if (voice) voice->Pause(false);
}

bool SoundSource::IsPlaying() const { return voice && !voice->IsPaused() && !voice->HasEnded(); }
bool SoundSource::IsPaused() const { return voice && voice->IsPaused(); }
float SoundSource::Position() const { return voice ? voice->Position() : start; }
// With a voice this moves it at once; without one the position waits in `start` for Play.
void SoundSource::SetPosition(float seconds) {
  if (voice) voice->SetPosition(seconds);
  else start = seconds;
}

void SoundSource::PlayOnce(const SoundClip* sound, float scale) {
  if (!sound) return Log::Error("[SoundSource] " + Path() + " has no sound to play once");
  shorts.push_back({std::make_unique<Voice>(*sound, 0.f), scale});
  Mixer::Add(this);
}

bool SoundSource::Update() {
  const float loudness = muted ? 0 : volume * Mixer::Loudness(group);
  if (voice) voice->Update(loudness, pitch, loops);
  // Short ones follow the source's volume, muting and pitch, but don't loop even when `loops` is
  // set.
  for (Short& once : shorts) once.voice->Update(loudness * once.scale, pitch, false);
  if (voice && voice->HasEnded()) voice.reset();
  std::erase_if(shorts, [](const Short& once) { return once.voice->HasEnded(); });
  return voice || !shorts.empty();
}
