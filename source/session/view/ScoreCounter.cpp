/*
 * Moves the shown number towards the session's score frame by frame. Enabling starts it at the
 * present score, so it does not run up from zero again.
 */
#include "session/view/ScoreCounter.h"

#include <cmath>

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Vector2.h"

template struct Registered<ScoreCounter>;

void ScoreCounter::OnEnable() {
  label = object->Get<Text>();
  if (SessionInfo::current) current = static_cast<float>(SessionInfo::current->GetScore());
}

void ScoreCounter::OnFrame() {
  const SessionInfo* session = SessionInfo::current;
  if (!session) return;
  // The pace is 30% of the third star's score per second: with 10000 that makes 3000 points a
  // second.
  const float step = Clock::RealFrameTime() * static_cast<float>(session->design.thirdStarScore) * 0.3f;
  current = MoveTowards(current, static_cast<float>(session->GetScore()), step);
  label->SetText(std::to_string(std::lround(current)));
}
