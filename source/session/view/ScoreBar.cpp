/*
 * Fills the ring by score over third star score in each frame, and raises onStarGet when the star
 * count has grown.
 */
#include "session/view/ScoreBar.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"

template struct Registered<ScoreBar>;

void ScoreBar::Describe(Fields& f) { f("image", image); }

void ScoreBar::OnEnable() {
  // Stars that were reached before count as known, so enabling the bar does not announce them
  // again.
  if (SessionInfo::current) current = SessionInfo::current->GetStarCount();
}

void ScoreBar::OnFrame() {
  const SessionInfo* session = SessionInfo::current;
  if (!session) return;
  image->fillAmount = static_cast<float>(session->GetScore()) / static_cast<float>(session->design.thirdStarScore);
  if (current >= session->GetStarCount()) return;
  current = session->GetStarCount();
  onStarGet(session->GetStar());
}
