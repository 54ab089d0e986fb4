/*
 * Shows the prizes for points of one tournament as bubbles along a bar, and pays those already
 * reached one by one. Show keeps the tournament, builds the bubbles, fills the bar and starts the
 * routine that pays. The bubbles must exist before that routine runs, since it finds them by the
 * number of prizes claimed so far. That number, read anew from the player's data each time, is
 * what moves everything on to the next prize.
 */
#include "social/tournaments/TournamentProgressPoints.h"

#include <algorithm>

#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/Reply.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "social/tournaments/TournamentData.h"
#include "social/tournaments/TournamentPrizes.h"

template struct Registered<TournamentProgressPoints>;

void TournamentProgressPoints::Describe(Fields& f) {
  f("bar", bar)("currentText", currentText)("targetText", targetText)("prize", prize)("ring", ring);
}

void TournamentProgressPoints::Show(std::shared_ptr<TournamentData> shown) {
  // A routine from an earlier call reads the tournament and the bubbles between its waits, so it
  // has to end before either is replaced.
  StopRoutines();
  tournament = std::move(shown);
  object->SetActive(!tournament->settings.tournamentProgressPrizes.empty());
  // Without prizes there is nothing to pay, and ShareOf would divide by zero.
  if (!object->IsActive()) return;
  ShowPrizes();
  FillBar();
  StartRoutine(PayReached());
}

// The count of paid prizes doubles as the index of the next one. A negative count would turn huge
// here and read as if all were paid.
std::size_t TournamentProgressPoints::Claimed() const {
  return static_cast<std::size_t>(tournament->myTournamentData->progressClaimed);
}

namespace {

int TargetOf(const TournamentData& tournament, std::size_t index) {
  return tournament.settings.tournamentProgressPrizes.at(index).GetProgressTarget();
}

// How much of the bar so many points fill. From one prize to the next it's always as far, so that none hides another.
float ShareOf(const TournamentData& tournament, int points) {
  const auto& prizes = tournament.settings.tournamentProgressPrizes;
  // With prizes at 100 and 300, 200 points pass the first and get half of the second step: (1 +
  // 100/200) / 2 = 0.75. Targets have to rise from one prize to the next.
  float reached = 0;
  int last = 0;
  for (const TournamentProgressPrize& prize : prizes) {
    const int target = prize.GetProgressTarget();
    if (points < target) {
      reached += static_cast<float>(points - last) / static_cast<float>(target - last);
      break;
    }
    ++reached;
    last = target;
  }
  return reached / static_cast<float>(prizes.size());
}

}  // namespace

// All closed; the next one opens when the bar stands.
void TournamentProgressPoints::ShowPrizes() {
  prizes.clear();
  FillRows(*prize, tournament->settings.tournamentProgressPrizes,
           [&](SceneObject& bubble, const TournamentProgressPrize& step) {
             constexpr float barHeight = 640;
             // The share is shifted by half, so y runs from -320 to 320. The first of four prizes,
             // at share 0.25, stands at -160.
             bubble.Rect()->anchoredPosition.y = barHeight * (ShareOf(*tournament, step.GetProgressTarget()) - 0.5f);
             TournamentPrizes::Show(*bubble.FindBelow("Reward"), TournamentPrizes::Reduced(*tournament, step.prizes));
             bubble.Find("Open")->SetActive(false);
             // PayReached fades in only those still unpaid; the paid ones stay invisible.
             bubble.GetOrAdd<CanvasGroup>()->alpha = 0;
             prizes.push_back(&bubble);
           });
}

// A full bar takes a second, and then the cup shines.
void TournamentProgressPoints::FillBar() {
  const int points = tournament->myTournamentData->progress;
  const float share = ShareOf(*tournament, points);
  currentText->SetText(Utilities::AddCommas(points));
  // Show may come again while the bar is still filling, and two tweens would then set the same
  // value.
  Tweens::Kill(bar);
  TweenValue(bar, 0, share, share, [this](float part) { bar->SetValue(part); }).RealTime().OnDone(this, [this, share] {
    if (share < 1) return;
    ring->SetActive(true);
    TweenScale(ring, 3, 1.25f).RealTime();
    TweenAlpha(ring, 0, 1.25f).RealTime();
  });
}

// Counts up to what the next prize takes.
void TournamentProgressPoints::ShowTarget() {
  const std::size_t next = Claimed();
  targetText->object->Parent()->Parent()->SetActive(next < prizes.size());
  if (next >= prizes.size()) return;
  // With targets 100 and 300 and one prize paid, the text runs from 100 to 300.
  const int last = next > 0 ? TargetOf(*tournament, next - 1) : 0, target = TargetOf(*tournament, next);
  TweenValue(targetText, static_cast<float>(last), static_cast<float>(target), 0.5f,
             [this](float points) {
               targetText->SetText(Utilities::Replace(outside->translate("next_points", "Next: {0}"), "{0}",
                                                      Utilities::AddCommas(static_cast<int>(points))));
             })
      .Ease(Ease::OutSine)
      .RealTime();
}

// --- Paying what was reached

Routine<> TournamentProgressPoints::PayReached() {
  ShowTarget();
  Tween last;
  float delay = 0;
  // Each starts a quarter second after the one before, so waiting for the last waits for all:
  // three take 0.85 seconds.
  for (std::size_t left = Claimed(); left < prizes.size(); ++left, delay += 0.25f)
    last = TweenAlpha(prizes[left], 1, 0.35f).Delay(delay).RealTime();
  co_await last;
  while (Claimed() < prizes.size()) {
    const std::size_t next = Claimed();
    // Opening comes before the test, so the first prize not yet reached stands open as well, as
    // the next goal.
    co_await Open(next);
    if (!TournamentPrizes::IsStepDue(*tournament)) co_return;
    const Reply<Failure> isPaid;
    TournamentPrizes::ClaimStep(*tournament, isPaid.To(this));
    co_await Until(isPaid);
    // An unchanged count means the prize wasn't paid. Going on would ask for the same one again
    // and again.
    if (Claimed() == next) co_return;  // it comes another time
    Rise(next);
    ShowTarget();
    co_await RealSeconds(0.5f);
  }
}

Tween TournamentProgressPoints::Open(std::size_t next) {
  prizes[next]->PutLast();
  prizes[next]->Find("Closed")->SetActive(false);
  SceneObject* open = prizes[next]->Find("Open");
  open->SetActive(true);
  open->SetLocalScale({0, 0});
  return TweenScale(open, 1, 0.25f).Ease(Ease::OutBack).RealTime();
}

// Nobody waits for these tweens: the next bubble opens after half a second, while this one still
// fades.
void TournamentProgressPoints::Rise(std::size_t earned) {
  SceneObject* bubble = prizes[earned];
  TweenAnchoredY(bubble, bubble->Rect()->anchoredPosition.y + 45, 1.25f).RealTime();
  TweenAlpha(bubble, 0, 2).RealTime();
}
