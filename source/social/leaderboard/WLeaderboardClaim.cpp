/*
 * Hands over last month's prize in a window of up to two pages. Ranks 1 to 3 first see their medal
 * and reach the rewards with "ok"; later ranks begin at the rewards. "claim" asks Leaderboards for
 * the prize and starts a time limit, and the answer either closes the window or lets the player
 * tap again. Whoever opened the window hears of the payment through onPaid, after the window has
 * closed.
 */
#include "social/leaderboard/WLeaderboardClaim.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "shell/Core.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "social/leaderboard/Leaderboards.h"

template struct Registered<WLeaderboardClaim>;

namespace {
constexpr float FADE_TIME = 0.25f, REWARD_SHOW_DELAY = 0.25f, CLAIM_TIMEOUT = 30;
}  // namespace

void WLeaderboardClaim::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("title", title)("description", description)("medal", medal)("rewards", rewards);
  f("reward", reward)("okButton", okButton)("claimButton", claimButton);
}

void WLeaderboardClaim::InitWithData(const std::any& given) {
  data = std::any_cast<const WLeaderboardClaimData&>(given);
  const bool hasTitle = data.rank <= 3;
  SetText(*title, hasTitle ? outside->translate("congratulations", "Congratulations")
                           : outside->translate("well_done", "Well Done"));
  hasTitle ? ShowMedal() : ShowRewards();
}

void WLeaderboardClaim::ShowMedal() {
  okButton->SetActive(true);
  claimButton->object->SetActive(false);
  rewards->SetActive(false);
  medal->SetActive(true);
  medal->FindBelow("Badge")->Get<Image>()->sprite =
      Core::Instance()->PictureOf("title_badge_" + std::to_string(data.rank));
  SetText(*description,
          outside->translate("leaderboard_earn_title", "Great job!\nYou have earned the exclusive medal."));
}

void WLeaderboardClaim::ShowRewards() {
  medal->SetActive(false);
  rewards->SetActive(true);
  okButton->SetActive(false);
  claimButton->object->SetActive(true);
  SetText(*description, outside->translate("leaderboard_earn_rewards",
                                           "You have been one of the top players last month. Here is your reward."));
  float delay = 0;
  // The delay grows before it is used, so the first card pops up after 0.25 s, the second after
  // 0.5 s, the third after 0.75 s. Until then scale 0 keeps them out of sight.
  FillRows(*reward, Utilities::ParseRegular(data.prizes), [&delay](SceneObject& card, const RegularData& each) {
    RewardView::Fill(card, each);
    card.SetLocalScale(0);
    TweenScale(&card, 1, FADE_TIME).Delay(delay += REWARD_SHOW_DELAY).Ease(Ease::OutBack);
  });
}

void WLeaderboardClaim::OnButtonClick(std::string_view name) {
  if (name == "claim") Claim();
  if (name != "ok") return;
  // Goes before the fade begins, so a second tap can't start the fade again.
  okButton->SetActive(false);
  TweenAlpha(medal, 0, FADE_TIME).OnDone(this, &WLeaderboardClaim::ShowRewards);
}

// The prize comes with the cloud's answer, even when nobody waits for it any more.
void WLeaderboardClaim::Claim() {
  ShowWaiting(*claimButton, true);
  // A repeated tap drops the earlier limit, so the 30 s count from the last tap.
  Tweens::Kill("claim " + data.leaderboardId);
  After(this, CLAIM_TIMEOUT, [this] { CloseForNoData(); }).RealTime().Id("claim " + data.leaderboardId);
  Leaderboards::Claim(data.leaderboardId, data.prizes, {this, &WLeaderboardClaim::OnPaid});
}

// Without an answer the player may tap again, until the time is up: there is no other way out. A refused prize was
// taken on another device.
void WLeaderboardClaim::OnPaid(Failure failure) {
  if (failure && !failure.isFinal) return ShowWaiting(*claimButton, false), void(Windows().ShowNoData());
  // Paid or refused, the matter is settled: the limit must not report missing data any more.
  Tweens::Kill("claim " + data.leaderboardId);
  isPaid = !failure;
  CloseWindow();
}

void WLeaderboardClaim::OnWindowClosed() {
  // After a refusal or a timeout isPaid is still false, and onPaid isn't called.
  if (isPaid) data.onPaid();
}
