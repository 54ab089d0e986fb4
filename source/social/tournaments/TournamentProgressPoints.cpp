#include "social/tournaments/TournamentProgressPoints.h"

#include <algorithm>

#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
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

static const Registered<TournamentProgressPoints> registered;

void TournamentProgressPoints::Describe(Fields& f) {
  f("bar", bar)("currentText", currentText)("targetText", targetText)("prize", prize);
}

void TournamentProgressPoints::Show(std::shared_ptr<TournamentData> shown) {
  tournament = std::move(shown);
  object->SetActive(!tournament->settings.tournamentProgressPrizes.empty());
  if (!object->IsActive()) return;
  ShowBar();
  ShowPrizes();
  After(this, 1, [this] { PayNext(); }).RealTime();
}

namespace {

int TargetOf(const TournamentData& tournament, std::size_t index) {
  return tournament.settings.tournamentProgressPrizes.at(index).GetProgressTarget();
}

// How much of the bar so many points fill. From one prize to the next it's always as far, so that none hides another.
float ShareOf(const TournamentData& tournament, int points) {
  const auto& prizes = tournament.settings.tournamentProgressPrizes;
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

void TournamentProgressPoints::ShowBar() {
  const std::size_t count = tournament->settings.tournamentProgressPrizes.size();
  const auto next = static_cast<std::size_t>(tournament->myTournamentData->progressClaimed);
  const int points = tournament->myTournamentData->progress;
  currentText->SetText(Utilities::AddCommas(points));
  bar->SetValue(ShareOf(*tournament, points));
  SceneObject* label = targetText->object->Parent()->Parent();
  label->SetActive(next < count);
  if (next < count)
    targetText->SetText(Utilities::Replace(outside->translate("next_points", "Next: {0}"), "{0}",
                                           Utilities::AddCommas(TargetOf(*tournament, next))));
}

// Only the next one is open.
void TournamentProgressPoints::ShowPrizes() {
  const auto& all = tournament->settings.tournamentProgressPrizes;
  const int claimed = tournament->myTournamentData->progressClaimed;
  prizes.clear();
  int index = 0;
  FillRows(*prize, all, [&](SceneObject& bubble, const TournamentProgressPrize& step) {
    constexpr float barHeight = 640;
    bubble.Rect()->anchoredPosition.y = barHeight * (ShareOf(*tournament, step.GetProgressTarget()) - 0.5f);
    TournamentPrizes::Show(*bubble.FindBelow("Reward"), TournamentPrizes::Reduced(*tournament, step.prizes));
    bubble.Find("Open")->SetActive(index == claimed);
    bubble.Find("Closed")->SetActive(index > claimed);
    prizes.push_back(&bubble);
    ++index;
  });
  if (static_cast<std::size_t>(claimed) < prizes.size()) prizes[static_cast<std::size_t>(claimed)]->PutLast();
}

// --- Paying what was reached

void TournamentProgressPoints::PayNext() {
  const auto next = static_cast<std::size_t>(tournament->myTournamentData->progressClaimed);
  if (isPaying || next >= prizes.size() || !tournament->HasRoom() ||
      tournament->myTournamentData->progress < TargetOf(*tournament, next))
    return;
  isPaying = true;
  TournamentPrizes::ClaimProgress(*tournament, {this, [this, next](Failure failure) {
                                                  isPaying = false;
                                                  if (!failure) StartRoutine(Rise(prizes.at(next)));
                                                }});
}

Routine<> TournamentProgressPoints::Rise(Ref<SceneObject> earned) {
  earned->GetOrAdd<CanvasGroup>();
  TweenAnchoredY(earned, earned->Rect()->anchoredPosition.y + 45, 1.25f).RealTime();
  TweenAlpha(earned, 0, 1.25f).RealTime();
  ShowBar();
  co_await RealSeconds(0.5f);
  const auto next = static_cast<std::size_t>(tournament->myTournamentData->progressClaimed);
  if (next < prizes.size()) {
    prizes[next]->Find("Closed")->SetActive(false);
    SceneObject* open = prizes[next]->Find("Open");
    open->SetActive(true);
    open->SetLocalScale({0, 0});
    co_await TweenScale(open, 1, 0.25f).Ease(Ease::OutBack).RealTime();
  }
  PayNext();
}
