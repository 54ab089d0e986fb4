/*
 * Compares the session's moves with the number shown in each frame and touches the label only when
 * they differ.
 */
#include "session/view/MovesCounter.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "engine/Tween.h"

template struct Registered<MovesCounter>;

void MovesCounter::Describe(Fields& f) { f("label", label); }

void MovesCounter::OnFrame() {
  if (!SessionInfo::current || SessionInfo::current->GetMovesCount() == shown) return;
  // At -1 nothing was shown yet, so the first number comes without a bounce.
  const bool isNew = shown < 0;
  shown = SessionInfo::current->GetMovesCount();
  label->SetText(std::to_string(shown));
  if (isNew || Tweens::IsRunning(label->object)) return;
  PunchScale(label->object, {0.15f, 0.15f}, 0.25f, 4);
}
