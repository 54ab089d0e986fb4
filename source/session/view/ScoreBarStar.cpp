/*
 * Lights one star when ScoreBar announces its type. It listens from creation to destruction, since
 * the event is static and outlives the object, and takes its state from the session each time it
 * is enabled.
 */
#include "session/view/ScoreBarStar.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "session/view/ScoreBar.h"
#include "shell/AudioAssistant.h"

template struct Registered<ScoreBarStar>;

void ScoreBarStar::Describe(Fields& f) { f("starType", starType); }

void ScoreBarStar::OnCreate() {
  anim = object->Get<ClipPlayer>();
  image = object->Get<Image>();
  ScoreBar::onStarGet.Add(this, &ScoreBarStar::OnStarGet);
}

void ScoreBarStar::OnDestroy() { ScoreBar::onStarGet.Remove(this); }

void ScoreBarStar::OnEnable() {
  // A star reached while this object was inactive shows up here, without clip or sound, as
  // OnStarGet ignores events in that time.
  filled = SessionInfo::current && SessionInfo::current->GetStar() >= starType;
  Refresh();
}

void ScoreBarStar::Refresh() {
  image->SetEnabled(filled);
  object->SetLocalPosition({});
  object->SetLocalRotation(0);
  object->SetLocalScale(1);
}

void ScoreBarStar::OnStarGet(StarType star) {
  if (star != starType || !object->IsActiveInTree()) return;
  image->SetEnabled(true);
  if (anim) anim->Play("StarLights");
  AudioAssistant::Shot("star_" + std::to_string(static_cast<int>(star)));
}
