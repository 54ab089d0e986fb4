/*
 * Explains the month's prizes on cards that turn up one after the other. InitWithData fills the
 * cards and shrinks their content to nothing, and OnWindowOpen starts AnimateReward for each with
 * a growing delay. The month is kept so that closing can open the leaderboard again with it.
 */
#include "social/leaderboard/WLeaderboardHelp.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/RewardTexts.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WindowManager.h"
#include "social/leaderboard/WLeaderboard.h"

template struct Registered<WLeaderboardHelp>;

void WLeaderboardHelp::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("cards", cards);
}

// Of each prize only what it's known for.
void WLeaderboardHelp::InitWithData(const std::any& data) {
  const auto* month = std::any_cast<LeaderboardSetting>(&data);
  if (!month) return Log::Warning("[WLeaderboardHelp] There is no month to explain");
  setting = *month;
  const std::vector<TournamentPrize>& prizes = month->leaderboardPrizes;
  if (prizes.size() > cards.size()) Log::Warning("[WLeaderboardHelp] There are more prizes than cards");
  for (std::size_t i = 0; i < cards.size(); ++i) {
    // With five cards and three prizes the last two cards are hidden, and so is a card whose prize
    // lists no reward.
    const bool hasPrize = i < prizes.size() && !prizes[i].prizes.empty();
    cards[i]->SetActive(hasPrize);
    if (!hasPrize) continue;
    // A range of ranks such as "4-10" reads "#4 – 10".
    cards[i]->FindBelow("Rank")->Get<Text>()->SetText("#" + Utilities::Replace(prizes[i].rank, "-", " – "));
    RewardView::Fill(*cards[i], Utilities::ParseRegular(prizes[i].prizes).front());
    cards[i]->FindBelow("Whole")->SetLocalScale(0);
  }
}

void WLeaderboardHelp::OnWindowOpen() {
  // Card 0 has no delay, card 1 waits 0.3 s, card 2 waits 0.6 s.
  for (std::size_t i = 0; i < cards.size(); ++i)
    After(this, 0.3f * static_cast<float>(i), [this, i] { AnimateReward(static_cast<int>(i)); });
}

void WLeaderboardHelp::AnimateReward(int index) {
  constexpr float TWEEN_DURATION = 0.4f;
  SceneObject* card = cards.at(static_cast<std::size_t>(index));
  SceneObject* star = card->FindBelow("Star");
  star->SetLocalScale(0);
  // The star overshoots to 1.2 in 0.2 s and settles at 1 in another 0.2 s; the content waits those
  // 0.4 s before it grows.
  TweenScale(star, 1.2f, TWEEN_DURATION / 2).OnDone(star, [star] {
    TweenScale(star, 1, TWEEN_DURATION / 2).Ease(Ease::OutBounce);
  });
  TweenRotation(star, -360, TWEEN_DURATION);
  TweenScale(card->FindBelow("Whole"), 1, TWEEN_DURATION).Delay(TWEEN_DURATION).Ease(Ease::OutBounce);
}

void WLeaderboardHelp::OnWindowClosed() { Windows().ShowWindow("Decor/WLeaderboard", WLeaderboardData{setting}); }
