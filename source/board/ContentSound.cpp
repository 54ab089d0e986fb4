/*
 * Plays the effect listed under a name and gathers the names that components on the same object
 * declare. By default it stays silent unless a session is being played.
 */
#include "board/ContentSound.h"

#include <set>

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "shell/AudioAssistant.h"

template struct Registered<ContentSound>;

void ContentSound::Entry::Describe(Fields& f) { f("name", name)("clip", clip); }

void ContentSound::Describe(Fields& f) { f("clips", clips)("onlyDuringSession", onlyDuringSession); }

void ContentSound::Play(std::string_view name) {
  if (onlyDuringSession && !(SessionInfo::current && SessionInfo::current->isPlaying)) return;
  // The first entry with the name wins.
  for (const Entry& entry : clips)
    if (entry.name == name) return AudioAssistant::Shot(entry.clip);
}

std::vector<std::string> ContentSound::GetClipNames() const {
  // The set sorts the names and drops duplicates.
  std::set<std::string> names;
  for (const ISounded* sounded : object->GetAll<ISounded>())
    for (std::string& name : sounded->GetSoundNames()) names.insert(std::move(name));
  return {names.begin(), names.end()};
}
