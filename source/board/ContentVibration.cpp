/*
 * Looks up a name in the list of clips and vibrates for the duration of the first match; unknown
 * names do nothing.
 */
#include "board/ContentVibration.h"

#include "board/Vibration.h"
#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<ContentVibration>;

void ContentVibration::VibroClip::Describe(Fields& f) { f("name", name)("duration", duration); }

void ContentVibration::Describe(Fields& f) {
  f("clips", clips);
  f.Operation<&ContentVibration::Shot>("Shot", this);
}

void ContentVibration::Shot(std::string_view name) {
  // Without a vibration service the call is ignored.
  if (!Vibration::main) return;
  for (const VibroClip& clip : clips)
    if (clip.name == name) return Vibration::main->Vibrate(clip.duration);
}
