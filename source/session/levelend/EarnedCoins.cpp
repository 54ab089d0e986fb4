/*
 * Counts the coin display up to the real balance while copies of a coin fly to it. shown is the
 * balance on display: OnCreate starts it without the bonus coins, Fly splits the gap to the real
 * balance into steps, and each landing in Send moves it on.
 */
#include "session/levelend/EarnedCoins.h"

#include <algorithm>
#include <cmath>

#include "board/SessionInfo.h"
#include "economy/currencies/CoinsManager.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Utilities.h"
#include "shell/AudioAssistant.h"

template struct Registered<EarnedCoins>;

void EarnedCoins::Describe(Fields& f) { f("from", from)("coin", coin)("text", text); }

// OnFirstFrame would be too late: it's drawn before that.
void EarnedCoins::OnCreate() {
  constexpr float timeOfStars = 1.3f;
  CoinsManager& coins = Coins();
  // The balance already includes the bonus: with 1250 coins of which 50 are bonus, the display
  // starts at 1200.
  Show(coins.GetValue() - (SessionInfo::current ? SessionInfo::current->bonusCoins : 0));
  StartRoutine(Fly(timeOfStars));
  coins.OnValueUpdated.Add(this, [this] { StartRoutine(Fly(0)); });  // they were doubled
}

void EarnedCoins::Show(double balance) {
  shown = balance;
  text->SetText(Utilities::AddCommas(balance));
}

Routine<> EarnedCoins::Fly(float delay) {
  constexpr int most = 7;
  constexpr float pause = 0.07f;
  co_await Seconds(delay);
  const double before = shown, earned = Coins().GetValue() - before;
  // Fewer than 7 coins fly one for one; with nothing earned, the loop doesn't run.
  const int coins = std::min(most, static_cast<int>(earned));
  for (int i = 1; i <= coins; ++i) {
    // Each coin carries the total to show when it lands. For 50 earned coins, the seven steps add
    // up to 7, 14, 21, 28, 35, 42 and 50, so the last one hits the balance exactly.
    Send(before + std::floor(earned * i / coins));
    co_await Seconds(pause);
  }
}

void EarnedCoins::Send(double balanceThen) {
  SceneObject* flying = coin->Copy(coin->Parent());
  flying->SetActive(true);
  flying->SetPosition(from->Position());
  constexpr float seconds = 0.55f;
  // Around what stands between.
  TweenWorldX(flying, object->Position().x, seconds).Ease(Ease::OutQuad);
  TweenWorldY(flying, object->Position().y, seconds).Ease(Ease::InQuad).OnDone(this, [this, flying, balanceThen] {
    flying->Destroy();
    // Needs the old shown to work out this coin's share, so it comes before Show overwrites it.
    Coins().NoteArrived(balanceThen - shown);
    Show(balanceThen);
    AudioAssistant::Shot("prize_tween");
    object->Get<ClipPlayer>()->Play("Welcome");
  });
}
