/*
 * Gives clips four operations by name: they fade to another clip, play a sound effect or destroy
 * the object that carries the component, while DestroySelf only writes an error to the log and
 * leaves the object alone.
 */
#include "board/ChipAnimationEvent.h"

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "shell/AudioAssistant.h"

template struct Registered<ChipAnimationEvent>;

void ChipAnimationEvent::Describe(Fields& f) {
  f.Operation<&ChipAnimationEvent::PlayAnimation>("PlayAnimation", this);
  f.Operation<&ChipAnimationEvent::SoundShot>("SoundShot", this);
  f.Operation<&ChipAnimationEvent::DestroyIt>("DestroyIt", this);
  f.Operation<&ChipAnimationEvent::DestroySelf>("DestroySelf", this);
}

void ChipAnimationEvent::PlayAnimation(std::string_view name) {
  constexpr float fadeSeconds = 0.2f;
  // On an object without a clip player the call does nothing.
  if (auto* player = object->Get<ClipPlayer>()) player->Play(name, fadeSeconds);
}

void ChipAnimationEvent::SoundShot(std::string_view name) { AudioAssistant::Shot(name); }
void ChipAnimationEvent::DestroyIt() { object->Destroy(); }
void ChipAnimationEvent::DestroySelf() { Log::Error("Don't use it!!!!"); }
