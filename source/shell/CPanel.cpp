/*
 * Shows and hides a panel through its clips and keeps a count, shared by all panels, of those that
 * move. SetVisible starts the routine PlayClip or, when immediate, poses the panel at the clip's
 * end; without a clip it just switches the object.
 */
#include "shell/CPanel.h"

#include "engine/Classes.h"
#include "engine/Clip.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"

template struct Registered<CPanel>;

RunState<int> CPanel::uiAnimation;

void CPanel::Describe(Fields& f) { f("hide", hide)("show", show); }

void CPanel::OnEnable() { freez = false; }
void CPanel::OnDestroy() { SetPlaying(false); }

void CPanel::SetPlaying(bool on) {
  // Keeps the shared count right when Play cuts a clip short: the panel is already counted, and
  // the next clip doesn't count it again.
  if (on == isPlaying) return;
  isPlaying = on;
  *uiAnimation += on ? 1 : -1;
}

void CPanel::SetVisible(bool visible, bool immediate) {
  if (object->IsActive() == visible) return;
  // Must be active before its clip runs; when hiding, PlayClip switches it off at the end.
  if (visible) object->SetActive(true);
  const std::string& clip = visible ? show : hide;
  auto* player = object->Get<ClipPlayer>();
  const Clip* played = player ? player->Find(clip) : nullptr;
  if (!played) return object->SetActive(visible);
  if (!immediate) return Play(clip);
  player->Play(clip);
  player->time = played->length;
  player->ApplyPose();
  player->Stop();
  object->SetActive(visible);
}

void CPanel::ComeIn(float delay) {
  auto* player = object->Get<ClipPlayer>();
  if (!player || !player->Play(show)) return;
  // A delay of 2 starts the clip at -2, so it needs 2 seconds to reach its beginning.
  player->time = -delay;
  player->ApplyPose();
}

// A new clip takes the place of the one that runs.
void CPanel::Play(std::string_view clip) {
  StopRoutines();
  StartRoutine(PlayClip(std::string(clip)));
}

Routine<> CPanel::PlayClip(std::string clip) {
  auto* player = object->Get<ClipPlayer>();
  SetPlaying(true);
  player->realTime = true;  // pages change also while the game's speed is 0
  player->Play(clip);
  co_await While([player, clip] { return player->IsPlaying(clip); });
  SetPlaying(false);
  if (clip == hide) object->SetActive(false);
}
