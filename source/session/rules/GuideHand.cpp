/*
 * Leads a hand along a move that the rule finds easy. Until the first move, each wait for the
 * player starts ShowSoon, which calls Show after a pause; Show then starts Lead. Both routines are
 * kept in leading, so that Hide can end either.
 */
#include "session/rules/GuideHand.h"

#include <utility>

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"
#include "session/rules/LevelRule.h"

template struct Registered<GuideHand>;

void GuideHand::Describe(Fields& f) { f("picture", picture); }
void GuideHand::OnCreate() { Project::onStartWaitingNextMove.Add(this, &GuideHand::OnWait); }

void GuideHand::OnWait() {
  if (SessionInfo::current->rule->moveDate == 0) leading = StartRoutine(ShowSoon());
}

Routine<> GuideHand::ShowSoon() {
  constexpr float timeToTry = 1.5f;
  co_await Seconds(timeToTry);
  Show();
}

void GuideHand::Show() {
  const SessionInfo& level = *SessionInfo::current;
  // The player may have begun something during the pause, so the mode is asked for only now.
  if (level.rule->GetMode() != PlayingMode::Wait || !level.settings.showHints) return;
  Hide();
  if (std::vector<Vector2> way = level.rule->FindEasyMove(); !way.empty()) leading = StartRoutine(Lead(std::move(way)));
}

void GuideHand::Hide() {
  leading.Stop();
  // A tween could go on moving the picture after its routine has stopped.
  Tweens::Kill(picture);
  picture->SetActive(false);
}

Routine<> GuideHand::Lead(std::vector<Vector2> way) {
  constexpr int times = 3;
  constexpr float toNext = 0.4f;
  picture->SetLocalScale(0);
  picture->SetActive(true);
  for (int i = 0; i < times; ++i) {
    picture->SetPosition(way.front());
    co_await TweenScale(picture, 1, 0.2f).Ease(Ease::OutBack);
    // The first place is where the hand starts: a way of four places takes three steps, 1.2
    // seconds. A way of one place is just a tap.
    for (std::size_t place = 1; place < way.size(); ++place)
      co_await TweenWorldPosition(picture, way[place], toNext).Ease(Ease::InOutSine);
    co_await TweenScale(picture, 0, 0.2f).Delay(0.2f);
  }
  picture->SetActive(false);
}
